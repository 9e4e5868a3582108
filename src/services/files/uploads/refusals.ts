import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import type { Refusal } from './records'

export interface FileLimits {
  /** The allowed types, as in the `accept` attribute of a file field. */
  accept?: string
  /** Replaces the platform's extensions. Each begins with a dot. */
  allowedExtensions?: string[] | null
}

/** Every name ends with an empty text, so this allows all files: for pictures taken with the camera. */
export const anyExtension = ['']

export const largestFile = 500_000_000

const toExtensions = (names: string) => names.split(/\s+/).map((name) => `.${name}`)

/** Refused even if a screen or the platform allows them. */
const excludedExtension = toExtensions('exe php sh bin py js ps1')
const allowedExtension = toExtensions(
  `svg doc docx gif jpeg jfif jpg mov avi mp4 mp3 psd pdf png pptx ppsx ppt webm xlsx xlsm xls xspf zip rar txt sql
   json csv log tiff yml apk ics odt ods odg odp ico ai tar.gz`,
)

/**
 * The extensions that are allowed when a screen has no list of its own. The platform's exclusions don't apply to
 * administrators.
 */
function getUsualExtensions() {
  const barred = RoleStore.hasAny(['ROLE_SUPER_ADMIN', 'ROLE_ADMIN']) ? [] : (Config.excludedExtensions ?? [])
  return [...allowedExtension, ...(Config.addedExtensions ?? [])].filter((extension) => !barred.includes(extension))
}

/** Compares only the first part of the type, as in "image/…": systems use different names for the same type. */
function isOfFamily({ type }: Pick<File, 'type'>, accept = '*') {
  const families = accept.split(',').map((each) => each.trim())
  if (!type || !families.every((each) => each.endsWith('/*'))) return true
  return families.some((family) => type.startsWith(family.slice(0, -1)))
}

export function findRefusal(
  file: Pick<File, 'name' | 'type' | 'size'>,
  { accept, allowedExtensions }: FileLimits = {},
): Refusal | undefined {
  const endsWith = (extensions: string[]) =>
    extensions.some((extension) => file.name.toLowerCase().endsWith(extension.toLowerCase()))
  const isAllowed = endsWith(allowedExtensions ?? getUsualExtensions()) && !endsWith(excludedExtension)
  if (!isAllowed || !isOfFamily(file, accept)) return 'type'
  return file.size > largestFile ? 'size' : undefined
}
