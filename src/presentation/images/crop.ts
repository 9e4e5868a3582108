interface Size {
  width: number
  height: number
}

export interface CropOptions extends Partial<Size> {
  /** Where the chosen part begins in the source; without it, the middle is taken. */
  startX?: number
  startY?: number
}

/** Where a part of this length begins; it never reaches over the end. */
const begin = (whole: number, part: number, asked = (whole - part) / 2) => Math.max(0, Math.min(asked, whole - part))

/**
 * Which part of a picture to draw in which size. With only a width or a height, the whole picture keeps its
 * proportions; with both, the largest part with their proportions is taken.
 */
export function getCrop(source: Size, { width, height, startX, startY }: CropOptions) {
  const target = {
    width: width ?? (height ? (source.width * height) / source.height : source.width),
    height: height ?? (width ? (source.height * width) / source.width : source.height),
  }
  const scale = Math.min(source.width / target.width, source.height / target.height)
  const part = { width: target.width * scale, height: target.height * scale }
  return {
    target,
    part: { ...part, x: begin(source.width, part.width, startX), y: begin(source.height, part.height, startY) },
  }
}
