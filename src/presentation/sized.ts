import type { ObjectDirective } from 'vue'
import { LocalStore } from '@/core/storage'

/** Of the latest pictures, by their address: how many times as wide as high they are. */
type Shapes = [address: string, shape: number][]
const key = 'pictureShapes'
const most = 50
const read = () => LocalStore.get<Shapes>(key) ?? []

function keepPlace(image: HTMLImageElement) {
  const known = read().find(([address]) => address === image.src)
  if (known) image.style.aspectRatio = `auto ${known[1]}`
}

function learn({ src, naturalWidth, naturalHeight }: HTMLImageElement) {
  if (src.startsWith('data:')) return // it is there at once, and drafts need the space
  const shape = naturalWidth / naturalHeight
  const others = read().filter(([address]) => address !== src)
  if (shape > 0 && Number.isFinite(shape)) LocalStore.set(key, [[src, shape], ...others].slice(0, most))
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
