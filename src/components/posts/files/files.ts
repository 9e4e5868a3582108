import { Carousel } from '@/components/carousel/carousel'
import { SecureDocument } from '@/components/secureDocument/secureDocument'
import { later } from '@/core/later'
import { Attachment } from '@/services/attachment/attachment'
import { SecurityLevels, type FileAttachment } from '@/services/attachment/records'
import { useCard } from '../post/card'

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
    const { post, props } = card
    // A like given since then is on the post already.
    if (post.alreadyLiked === undefined) post.alreadyLiked = props.alreadyLiked
    Object.assign(post, { download: props.download, tags: props.tags })
    Carousel.initCarouselState()
    Object.assign(Carousel, { images, index, post })
    later(() => Carousel.show())
  }

  return { card, getAddress, openFile, openPictures }
}
