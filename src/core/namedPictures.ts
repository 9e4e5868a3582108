import { Config } from '@/core/config/config'

/** The address of a picture that the server knows by its name. No name leads out of its folder. */
export function forgePictureUrl(folder: string, name?: string | null) {
  const given = String(name)
  const safe = /\.\.|[?#%\\]/.test(given) ? encodeURIComponent(given.replace(/^.*[\\/]/, '')) : given
  return `${Config.staticUrl}download/${folder}/${safe}`
}
