import { getCrop, type CropOptions } from './crop'

export interface ImageOptions extends CropOptions {
  /** The type of the source by default. Types that a browser can't write become PNG. */
  type?: string
  /** From 0 to 1, for types that compress with losses. */
  quality?: number
}

export function encodeCanvas(canvas: HTMLCanvasElement, type = 'image/jpeg', quality?: number) {
  return new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture is too large'))), type, quality),
  )
}

/** Loads a picture, turned upright by the browser. Rejects if the file is no picture. */
export async function readImage(file: Blob) {
  const address = URL.createObjectURL(file)
  const image = new Image()
  image.src = address
  try {
    await image.decode()
    return image
  } finally {
    URL.revokeObjectURL(address)
  }
}

/** Scales or crops a picture. */
export async function resizeImage(file: Blob, { type = file.type, quality, ...options }: ImageOptions): Promise<Blob> {
  const image = await readImage(file)
  const { part, target } = getCrop({ width: image.naturalWidth, height: image.naturalHeight }, options)
  const canvas = document.createElement('canvas')
  Object.assign(canvas, target)
  const surface = canvas.getContext('2d')!
  if (type === 'image/jpeg') {
    surface.fillStyle = '#fff' // JPEG has no transparency, which would become black
    surface.fillRect(0, 0, canvas.width, canvas.height)
  }
  surface.imageSmoothingQuality = 'high'
  surface.drawImage(image, part.x, part.y, part.width, part.height, 0, 0, canvas.width, canvas.height)
  return encodeCanvas(canvas, type, quality)
}

/** The middle square of a picture, as JPEG or PNG. */
export const cropSquare = (file: Blob, size: number, quality = 0.99) =>
  resizeImage(file, {
    width: size,
    height: size,
    quality,
    type: file.type === 'image/jpeg' ? file.type : 'image/png',
  })

export function toDataUrl(file: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}
