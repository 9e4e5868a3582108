import type { DotColor, NavbarEntry } from '@/core/navbar/records'

const strongestFirst: DotColor[] = ['tomato', 'grey', 'transparent']

/** The colour of an entry's badge without a number: what is new stands out over what is seen. */
export const getDotColor = ({ dots = {} }: NavbarEntry) =>
  strongestFirst.find((color) => Object.values(dots).includes(color))

export const getDotClasses = (entry: NavbarEntry) => [
  ...Object.keys(entry.dots ?? {}).map((kind) => `badge-${kind}`),
  getDotColor(entry),
]
