import type { ObjectDirective } from 'vue'
import { LocalStore } from '@/core/storage'

/** Of the latest pictures, by their address: how many times as wide as high they are. */
type Shapes = [address: string, shape: number][]
const key = 'pictureShapes'
const most = 50
const read = () => LocalStore.get<Shapes>(key) ?? []
/** Read once: all that shows a picture looks it up with each of its updates. */
let known: Map<string, number> | undefined
const getKnown = () => (known ??= new Map(read()))

function keepPlace(image: HTMLImageElement) {
  const shape = getKnown().get(image.src)
  if (shape) image.style.aspectRatio = `auto ${shape}`
}

function learn({ src, naturalWidth, naturalHeight }: HTMLImageElement) {
  if (src.startsWith('data:')) return // it is there at once, and drafts need the space
  const shape = naturalWidth / naturalHeight
  if (!(shape > 0 && Number.isFinite(shape))) return
  getKnown().set(src, shape)
  const others = read().filter(([address]) => address !== src) // other windows have added theirs
  LocalStore.set(key, [[src, shape], ...others].slice(0, most))
}

/**
 * `v-sized`: for a picture of which only its own file tells the size. Where it has been seen before, it has its place from
 * the first frame on, and moves nothing beside or below it when it comes.
 */
export const vSized: ObjectDirective<HTMLImageElement> = {
  beforeMount(image) {
    keepPlace(image)
    image.addEventListener('load', () => learn(image))
  },
  updated: keepPlace,
}
