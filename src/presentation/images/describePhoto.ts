import { t } from '@/core/translations/translate'

/** A picture by the name that somebody gave it. That of a file, such as IMG_0042.webp, tells nothing: then by its number. */
export function describePhoto(name?: string | null, index = 0, total = 1) {
  if (name && !/\.\w{2,5}$/.test(name)) return name
  return total > 1 ? t('UI_PHOTO_NUMBER', { number: index + 1, total }) : t('UI_IMAGE')
}
