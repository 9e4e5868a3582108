import { Http, type RequestOptions } from './http'

/** Uploads a single picture, and refuses any other file. */
export async function uploadImage(
  address: string,
  file: File,
  options?: RequestOptions,
): Promise<{ hard_name: string }> {
  if (!/^image\/.+/.test(file.type)) throw new Error('Wrong file type')
  const form = new FormData()
  form.append('file', file)
  return Http.post(address, form, { ...options, doubles: false })
}
