// What a page in a frame and the page around it tell each other: the messages of the usual frame resizers, which many
// intranet pages send already.
const mark = '[iFrameSizer]'
const id = 'widget'

/** Asks the page for its height from now on, and gives it our colour behind. */
export function toGreeting(background: string) {
  const [isOn, isOff] = ['true', 'false']
  const size = [id, '', isOff, isOff, '32', isOff, isOn]
  const look = ['', 'bodyOffset', background, '', '0', isOff, 'parent', 'scroll', isOff]
  return mark + [...size, ...look].join(':')
}

/** The height that the page tells, or that it is ready to hear us. */
export function readHeight(data: unknown): number | 'ready' | undefined {
  if (data === '[iFrameResizerChild]Ready') return 'ready'
  if (typeof data !== 'string' || !data.startsWith(`${mark}${id}:`)) return undefined
  const height = Number(data.slice(mark.length).split(':')[1])
  return height > 0 ? height : undefined
}
