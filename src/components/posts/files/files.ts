import { computed } from 'vue'
import { Carousel } from '@/components/files/carousel/carousel'
import { SecureDocument } from '@/components/files/secureDocument/secureDocument'
import { later } from '@/core/later'
import { Attachment } from '@/services/files/attachment/attachment'
import { SecurityLevels, type FileAttachment } from '@/services/files/attachment/records'
import { getFileKind, type FileKind } from '@/services/files/attachment/types'
import { useCard } from '@/components/posts/post/card'

/** What a reader can do with the files of the card's post. */
export function useFiles() {
  const card = useCard()

  /** An upload that no saved post carries yet has an address of its own. */
  const getAddress = (file: FileAttachment) =>
    card.state.isPostPreview && !file.id
      ? Attachment.forgeTmpAttachmentUrl(file)!
      : Attachment.forgeAttachmentUrl(file)!

  function openFile(file: FileAttachment, isSaved = false) {
    const level = card.post.security_level
    if (level === SecurityLevels.viewing) later(() => SecureDocument.show({ document: file }))
    else Attachment.download(getAddress(file), level ?? SecurityLevels.neutral, file, isSaved)
  }

  /** In the viewer, with the post beside them. */
  function openPictures(images: FileAttachment[], index: number) {
    if (card.state.isPostPreview) return
    Carousel.initCarouselState()
    Object.assign(Carousel, { images, index, post: card.post })
    later(() => Carousel.show())
  }

  /** In one archive: those of the post, or of its answer to one field. */
  function downloadAll(files: FileAttachment[] = [], inputId?: number) {
    const { id, security_level } = card.post
    if (files.length === 1) openFile(files[0], true)
    else Attachment.download(Attachment.forgeAllAttachmentsUrl(id, inputId), security_level ?? SecurityLevels.neutral)
  }

  return { card, getAddress, openFile, openPictures, downloadAll }
}

/** The files of the post or of one answer, by how they show. */
export function useFileKinds(getFiles: () => FileAttachment[]) {
  const tools = useFiles()
  const { card, getAddress } = tools
  const files = computed(getFiles)
  const getKind = (...kinds: FileKind[]) => files.value.filter((file) => kinds.includes(getFileKind(file)))
  // Beside the image viewer they would show twice.
  const images = computed(() => (card.props.inCarousel ? [] : getKind('image')))
  return {
    ...tools,
    files,
    media: computed(() => getKind('video', 'audio')),
    images,
    photos: computed(() => images.value.map((file) => ({ src: getAddress(file), name: file.name }))),
    others: computed(() => getKind('other')),
    mayDownloadAll: computed(
      () =>
        card.post.security_level !== SecurityLevels.viewing &&
        !card.post.workspace.disable_dl_all_attachments &&
        // There is no archive of what isn't saved yet.
        (files.value.length === 1 || files.value.every(({ id }) => id)),
    ),
  }
}
