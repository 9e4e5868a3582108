import { hasEnding } from '@/core/fileEnding'
import { t } from '@/core/translations/translate'

/** What cameras, phones and programs call their pictures. */
const usual = /^(?:dsc[fn]?|fb|gopr|image|img|mvimg|photo|picture|pxl|scan|screenshot|snapchat|vid|whatsapp)$/i

/** Whether a name has a word in it: "IMG_0042" and "3f2a9c1e-77b0" have none. */
const tells = (name: string) =>
  name.split(/[^\p{L}\p{M}\p{N}]+/u).some((word) => /^[\p{L}\p{M}]{3,}$/u.test(word) && !usual.test(word))

/** A picture by the name that somebody gave it. That of a camera tells nothing: then by its number. */
export function describePhoto(name?: string | null, index = 0, total = 1) {
  const given = name && hasEnding(name) ? name.replace(/\.\w+$/, '') : name
  if (given && (given === name || tells(given))) return given
  return total > 1 ? t('UI_PHOTO_NUMBER', { number: index + 1, total }) : t('UI_IMAGE')
}
