import { Alert } from '@/core/alert/alert'
import { escapeHtml } from '@/core/translations/expressions'
import { resizeImage, type ImageOptions } from '@/presentation/images/images'
import { choice } from '@/core/alert/questions'

/** Pictures in their new size; what can't be read stays as it is. */
export const resizePictures = (files: File[], options: ImageOptions) =>
  Promise.all(
    files.map(async (file) => {
      if (!file.type.startsWith('image/')) return file
      const picture = await resizeImage(file, options).catch(() => file)
      return new File([picture], file.name, { type: picture.type })
    }),
  )

/** Whether the person really wants to send these files. */
export function confirmUpload(files: File[], title: string) {
  const text = files.map(({ name }) => `${escapeHtml(name)} \r\n`).join('')
  return Alert.showConfirm({
    title,
    text,
    button: choice('POST_JOIN_DOC_VALIDATE'),
  }).then(
    () => true,
    () => false,
  )
}
