/*
 * Works on the image that the shared `Carousel` currently shows: moves to its neighbours, words
 * its title and description, finds its address and downloads it. Display prefers a file of this
 * device, whereas a download takes the stored address. The same security level decides whether a
 * download is offered and goes along with it.
 */
import { toRaw } from 'vue'
import { announce } from '@/core/alert/announce'
import { t } from '@/core/translations/translate'
import { describePhoto } from '@/presentation/images/describePhoto'
import { getLocalAddress } from '@/presentation/images/localAddress'
import { Attachment } from '@/services/files/attachment/attachment'
import { SecurityLevels } from '@/services/files/attachment/records'
import { Carousel, type CarouselImage } from './carousel'

/**
 * Not tied to the end of the address, since a query may follow the extension.
 */
const pictureName = /\.(jpe?g|webp|gif|png)/i

/** Goes round at both ends. Whoever doesn't see the picture hears where they are, and what it shows. */
export function move(step: 1 | -1) {
  const { images, index } = Carousel
  Carousel.goTo((index + step + images.length) % images.length)
  const place = describePhoto(null, Carousel.index, images.length)
  // The set drops the description when it equals the place, which would otherwise be heard twice.
  announce([...new Set([place, describe(Carousel.index)])].join(', '))
}

export const getTitle = () =>
  Carousel.images.length ? `${t('CAROUSEL_IMAGE_LABEL')} ${Carousel.index + 1}/${Carousel.images.length}` : undefined

export function describe(index: number) {
  const { legend, name } = Carousel.images[index]
  return legend || describePhoto(name, index, Carousel.images.length)
}

function getStoredAddress(image: CarouselImage, isFull: boolean) {
  // A link to a page has a `url` too, so it counts only when it looks like a picture.
  if (image.url && pictureName.test(image.url)) return image.url
  if (image.picture_url) return image.picture_url
  return Carousel.external
    ? Attachment.forgeExternalAttachmentUrl(image)
    : Attachment.forgeAttachmentUrl(image, { isFull })!
}

export function getAddress(image: CarouselImage) {
  const file = toRaw(image.native)
  return file instanceof Blob ? getLocalAddress(file) : getStoredAddress(image, false)
}

/**
 * The viewer's own level comes before that of the post; with neither, it is neutral.
 */
const getLevel = () => Carousel.securityLevel ?? Carousel.post?.security_level ?? SecurityLevels.neutral

export const mayDownload = () => getLevel() !== SecurityLevels.viewing

export function download() {
  const image = Carousel.images[Carousel.index]
  return Attachment.download(getStoredAddress(image, true), getLevel(), image, true)
}
