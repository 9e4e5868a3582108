/*
 * Sends the form through XMLHttpRequest but takes address, headers, request count and failure
 * handling from Http. Everything is settled in onloadend, which the browser fires after success,
 * network failure and abort alike, so the count and the abort listener are cleared in one place.
 */
import { runAll } from './later'
import { closed, Http, resolveAddress, toData, type ErrorBody } from './http'
import { watchPerson } from './user/person'
import { nameWrite } from './writes'

export interface UploadFailure extends ErrorBody {
  statusText: string
}

interface UploadOptions {
  /** Called with the percentage that is sent. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}

/** Posts a form with files and reports the progress. Resolves and rejects as `Http` does. */
export function upload<Data>(address: string, form: FormData, { onProgress, signal }: UploadOptions = {}) {
  const target = resolveAddress(address, { params: { write: nameWrite(form) } })
  const isSame = watchPerson()
  const end = Http.countRequest()

  // `fetch` can't report how much has been sent.
  const request = new XMLHttpRequest()
  request.open('POST', target)
  request.withCredentials = true
  for (const [name, value] of Object.entries(Http.getSenderHeaders(target))) request.setRequestHeader(name, value)
  request.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.min(100, (100 * loaded) / total))
  const abort = () => request.abort()
  signal?.addEventListener('abort', abort)

  return new Promise<Data>((resolve, reject) => {
    request.onloadend = () => {
      end()
      signal?.removeEventListener('abort', abort)
      const { status, statusText, responseText: text } = request
      // When the person has changed meanwhile, the answer is dropped before it is read or
      // reported.
      if (!isSame()) return reject(closed)
      const isOk = status >= 200 && status < 300
      const isJson = request.getResponseHeader('content-type')?.includes('json') ?? false
      const failure: UploadFailure = { status, statusText, data: null }
      try {
        const data = toData<Data>({ status, isOk, isJson, text }, { body: form })
        if (isOk) return resolve(data as Data)
        failure.data = data as UploadFailure['data']
      } catch (error) {
        // What toData() throws replaces the answer's status and data; an error without them gives
        // 0 and null.
        const { status = 0, data = null } = error as Partial<ErrorBody>
        Object.assign(failure, { status, data })
      }
      // An upload that the caller has aborted still rejects, but isn't reported.
      if (!signal?.aborted) runAll([() => Http.onFailure(failure)])
      reject(failure)
    }
    request.send(form)
    // A signal aborted earlier fires no event. This must follow send(): aborting an unsent request
    // fires no loadend, and the promise would stay open.
    if (signal?.aborted) abort()
  })
}
