export interface Size {
  width: number
  height: number
}

export interface CropOptions extends Partial<Size> {
  /** Where the part taken begins in the source; its middle otherwise. */
  startX?: number
  startY?: number
}

/** Where a length begins within a longer one. */
const begin = (whole: number, part: number, asked = (whole - part) / 2) => Math.max(0, Math.min(asked, whole - part))

/**
 * Which part of a picture fills which size. With one measure the whole picture is kept in proportion;
 * with both, the largest part that has their proportions.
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
