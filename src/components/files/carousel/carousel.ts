import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'
import type { Post } from '@/services/posts/records'

/** A stored file, or what a link shows; whoever opens the viewer may give it a legend. */
export interface CarouselImage extends Partial<FileAttachment> {
  url?: string | null
  picture_url?: string | null
  legend?: string | null
}

/**
 * The image viewer. To open it: `initCarouselState`, then set `images` and `index`, then `show`. What it does once it is
 * open: `./viewing`.
 */
class CarouselService {
  images: CarouselImage[] = []
  index = 0
  legend: string | null = null
  /** The images belong to public content. */
  external = false
  /** Whose images they are. */
  post: Post | null = null
  /** How the images may be used, where no post beside them says it. */
  securityLevel: SecurityLevel | null = null

  initCarouselState() {
    Object.assign(this, new CarouselService())
    Modal.close('carousel')
  }

  show() {
    if (!this.images.length) return
    this.goTo(this.index < this.images.length ? this.index : 0)
    Modal.open('carousel')
  }

  goTo(index: number) {
    this.index = index
    this.legend = this.images[index].legend || null
  }
}

export const Carousel = reactive(new CarouselService()) as CarouselService
