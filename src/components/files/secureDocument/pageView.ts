interface Size {
  width: number
  height: number
}

/** How a page is looked at: enlarged, and moved out of the middle. */
export interface PageView {
  scale: number
  offset: { x: number; y: number }
}

export const createPageView = (): PageView => ({ scale: 1, offset: { x: 0, y: 0 } })

const [smallest, step, largest] = [0.6, 0.2, 3]

/** One step nearer or further; steps stay round. */
export const zoom = (scale: number, direction: 1 | -1) =>
  Math.min(largest, Math.max(smallest, Math.round((scale + direction * step) * 10) / 10))

/** Where a page lies on its surface: whole at scale 1, and in the middle until it is moved. */
export function fit(surface: Size, page: Size, { scale, offset }: PageView) {
  const ratio = Math.min(surface.width / page.width, surface.height / page.height) * scale
  const [width, height] = [page.width * ratio, page.height * ratio]
  return { x: (surface.width - width) / 2 + offset.x, y: (surface.height - height) / 2 + offset.y, width, height }
}
