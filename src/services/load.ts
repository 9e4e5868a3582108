import { Http, type ErrorBody, type RequestOptions } from '@/core/http'

/** Asks for something to show. The screen that waits for it also shows that it could not be loaded. */
export async function load<Data>(address: string, options: RequestOptions = {}) {
  return (await Http.get<Data>(address, { tellsFailure: true, ...options })).data
}

/** The reader may not, or no longer, see what was asked for. */
export const isRefused = (failure: ErrorBody | null) => [403, 404].includes(failure?.status ?? 0)
