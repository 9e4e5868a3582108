import { Carousel } from '@/components/carousel/carousel'
import { SecureDocument } from '@/components/secureDocument/secureDocument'
import { later } from '@/core/later'
import { Attachment } from '@/services/attachment/attachment'
import { SecurityLevels, type FileAttachment } from '@/services/attachment/records'
import { useCard } from '../post/card'
import { withListing } from '../post/listing'

/** What a reader can do with the files of the card's post. */
export function useFiles() {
  const card = useCard()

  /** An upload that no saved post carries yet has an address of its own. */
  const getAddress = (file: FileAttachment) =>
    card.state.isPostPreview && !file.id
      ? Attachment.forgeTmpAttachmentUrl(file)!
      : Attachment.forgeAttachmentUrl(file)!

  function openFile(file: FileAttachment) {
    const level = card.post.security_level
    if (level === SecurityLevels.viewing) later(() => SecureDocument.show({ document: file }))
    else Attachment.download(getAddress(file), level ?? SecurityLevels.neutral, file)
  }

  /** In the viewer, with the post beside them. */
  function openPictures(images: FileAttachment[], index: number) {
    if (card.state.isPostPreview) return
    Carousel.initCarouselState()
    Object.assign(Carousel, { images, index, post: withListing(card) })
    later(() => Carousel.show())
  }

  return { card, getAddress, openFile, openPictures }
}
