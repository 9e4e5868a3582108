import { deflateSync, inflateSync, strFromU8, strToU8 } from 'fflate'

/** Makes a record small, and returns the way back. */
export function pack<Data>(data: Data): () => Data {
  const bytes = deflateSync(strToU8(JSON.stringify(data)))
  return () => JSON.parse(strFromU8(inflateSync(bytes)))
}
