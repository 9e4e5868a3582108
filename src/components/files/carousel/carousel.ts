import { reactive, toRaw } from 'vue'
import { announce } from '@/core/alert/announce'
import { Modal } from '@/core/modal/modal'
import { t } from '@/core/translations/translate'
import { getLocalAddress } from '@/presentation/images/localAddress'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { Post } from '@/services/posts/records'
import { describePhoto } from '@/presentation/images/describePhoto'

/** A stored file, or what a link shows; whoever opens the viewer may give it a legend. */
export interface CarouselImage extends Partial<FileAttachment> {
  url?: string | null
  picture_url?: string | null
  legend?: string | null
}

const pictureName = /\.(jpe?g|webp|gif|png)/i

/** The image viewer. To open it: `initCarouselState`, then set `images` and `index`, then `show`. */
class CarouselService {
  images: CarouselImage[] = []
  index = 0
  legend: string | null = null
  /** The images belong to public content. */
  external = false
  /** Whose images they are. */
  post: Post | null = null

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

  /** Goes round at both ends. Whoever doesn't see the picture hears where they are, and what it shows. */
  move(step: 1 | -1) {
    this.goTo((this.index + step + this.images.length) % this.images.length)
    const place = describePhoto(null, this.index, this.images.length)
    announce([...new Set([place, this.describe(this.index)])].join(', '))
  }

  getTitle() {
    return this.images.length ? `${t('CAROUSEL_IMAGE_LABEL')} ${this.index + 1}/${this.images.length}` : undefined
  }

  describe(index: number) {
    const { legend, custom_name, name } = this.images[index]
    return legend || describePhoto(custom_name ?? name, index, this.images.length)
  }

  getAddress(image: CarouselImage) {
    const file = toRaw(image.native)
    return file instanceof Blob ? getLocalAddress(file) : this.getStoredAddress(image, false)
  }

  download() {
    const image = this.images[this.index]
    return Attachment.download(this.getStoredAddress(image, true), this.post?.security_level ?? 0, image)
  }

  private getStoredAddress(image: CarouselImage, isFull: boolean) {
    if (image.url && pictureName.test(image.url)) return image.url
    if (image.picture_url) return image.picture_url
    return this.external
      ? Attachment.forgeExternalAttachmentUrl(image)
      : Attachment.forgeAttachmentUrl(image, { isFull })!
  }
}

export const Carousel = reactive(new CarouselService()) as CarouselService
