/*
 * Builds the addresses under which the server hands out stored files, and runs their download. A
 * record becomes a path with a query behind a configured base, while a string only has its base
 * completed. A download first asks for agreement, depending on the security level, then makes the
 * address absolute and previews or opens it. The service has no fields: configuration and device
 * are read at each call, so an address follows the platform of that moment.
 */
import { list, text } from '@/core/answerShapes'
import { isConfirmed } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { apiPath, Http } from '@/core/http'
import { picture } from '@/core/pictures'
import { t } from '@/core/translations/translate'
import { SecurityLevels, type FileAttachment, type SecurityLevel } from './records'
import { storedImages, videos } from './types'

/**
 * The record and each of its fields may be missing, hence the optional chaining in the checks
 * below.
 */
type File = Partial<FileAttachment> | null | undefined
/** A stored file, or an address in place of one. */
type FileOrAddress = File | string

interface AddressOptions {
  /** The file itself, not a smaller version of a picture. */
  isFull?: boolean
  /** The format of a video. */
  source?: string | null
}

/**
 * A relative address is resolved against the current page; an absolute one keeps its own host.
 */
const toAbsolute = (address: string) => new URL(address, location.href).href

/** Addresses of stored files, and how they are downloaded. */
class AttachmentService {
  forgeAttachmentUrl(
    file: FileOrAddress,
    options: AddressOptions & { viaBefore?: boolean; keepDirect?: boolean } = {},
  ): string | undefined {
    if (!file || typeof file === 'string') return this.completeAddress(file, Config.staticUrl)
    const isDocument = !this.isImageAttachment(file) && !this.isVideoAttachment(file)
    const isOnAndroid = QVDevice.getDevice().platform === 'android'
    // An explicit `viaBefore` wins even over `keepDirect`. Whatever is neither a stored image nor
    // a video counts as a document here, including a file without a type.
    const viaBefore = options.viaBefore || (isDocument && isOnAndroid && !options.keepDirect)
    return viaBefore
      ? `${Config.staticUrl}before/download/attachments/${file.id}?${this.forgeQuery(file, options)}`
      : `${Config.staticUrl}${this.forgeInternalPath(file, options)}`
  }

  /**
   * Takes no options, so a record always gets `isFull=false`, and there is no Android detour.
   */
  forgeAttachmentNonStaticUrl(file: FileOrAddress): string | undefined {
    if (!file || typeof file === 'string') return this.completeAddress(file, `${Config.apiUrl}/`)
    return `${Config.apiUrl}/${this.forgeInternalPath(file, {})}`
  }

  /** For an uploaded file whose record isn't saved yet. */
  forgeTmpAttachmentUrl(file: File) {
    if (!file) return undefined
    // Types contain a slash and sometimes a plus, which a query would otherwise read as a space:
    // `image/svg+xml` becomes `image%2Fsvg%2Bxml`.
    const query = `hard_name=${encodeURIComponent(`${file.hard_name}`)}&type=${encodeURIComponent(`${file.type}`)}`
    return `${Config.staticUrl}download/tmp/attachments?${query}`
  }

  /** For people without an account. */
  forgeExternalAttachmentUrl({ id }: Pick<FileAttachment, 'id'>) {
    return `${Config.staticUrl}download/attachments/${id}/external.json`
  }

  forgeBlogArticleContentAttachmentUrl({ id }: Pick<FileAttachment, 'id'>, isFull = false) {
    return `${Config.staticUrl}download/blog-article/attachments/${id}?isFull=${isFull}`
  }

  /** All files of a post, or those of one answer, in an archive. */
  forgeAllAttachmentsUrl(postId: number, inputId: number | null = null) {
    // Without an answer's id, the query literally says `inputId=null`.
    return `${Config.staticUrl}download/attachments/all/${postId}/internal.json?inputId=${inputId}`
  }

  forgeAllWorkspaceAttachmentsUrl(workspaceId: number, start: number, end: number) {
    return `${Config.staticUrl}download/workspace/${workspaceId}/attachments?start=${start}&end=${end}`
  }

  forgeAllPostAttachmentsUrl(postId: number) {
    return `${Config.staticUrl}download/post/${postId}/attachments`
  }

  forgeAttachmentPoster(file: File) {
    if (!file?.poster) return undefined
    return `${Config.staticUrl}download/attachments/${file.id}/poster?poster=${encodeURIComponent(file.poster)}`
  }

  is(file: File, type: string) {
    return file?.type === type
  }

  /**
   * `image/jpg` isn't among these types, although `getFileKind` shows it as an image.
   */
  isImageAttachment(file: File) {
    return storedImages.includes(file?.type ?? '')
  }

  isVideoAttachment(file: File) {
    return videos.includes(file?.type ?? '')
  }

  isAllImagesAttachment(files?: File[] | null) {
    // `every` is true for an empty list, so the length has to be checked first.
    return Boolean(files?.length) && files!.every((file) => this.isImageAttachment(file))
  }

  /** The resolutions of a converted video. */
  getVideoFiles(file: File) {
    // Exactly one playlist is required; with none, several or an empty one, the result is
    // undefined.
    const playlists = file?.video?.streaming_playlists
    const files = playlists?.length === 1 ? playlists[0].files : undefined
    return files?.length ? files : undefined
  }

  /** 0 while the server still converts the video. */
  getVideoState(file: File) {
    return file?.video ? file.video.state : 1
  }

  update({ attachment }: { attachment: FileAttachment }) {
    return Http.put(apiPath`/attachments/${attachment.id}`, attachment, { changes: ['posts'] })
  }

  delete(id: number) {
    return Http.delete(apiPath`/attachments/${id}`)
  }

  /** A file that may only be viewed comes as pictures of its pages. */
  getSecuredAttachment(file: FileAttachment) {
    // `keepDirect` matters on Android, where a document's address would otherwise lead through
    // `before/` instead of `internal.json`.
    return Http.get<string[]>(toAbsolute(this.forgeAttachmentUrl(file, { keepDirect: true })!), { reads: list(text) })
  }

  /** Asks first if the file is confidential. */
  async isAgreed(securityLevel: SecurityLevel = 0) {
    if (securityLevel === SecurityLevels.neutral) return true
    const isTraced = securityLevel === SecurityLevels.tracing
    // Levels 1 and 3 share the alert text; only level 2 has the tracking one. A configured text
    // goes before the translation. The local `text` hides the imported shape of that name.
    const text = isTraced
      ? Config.download_secure_prompt_tracking || t('DOWNLOAD_SECURE_PROMPT_TRACKING')
      : Config.download_secure_prompt_alert || t('DOWNLOAD_SECURE_PROMPT_ALERT')
    const title = t('DOWNLOAD_SECURE_PROMPT_TITLE')
    const button = { label: t('DOWNLOAD_SECURE_PROMPT_CONFIRM'), classes: ['bold'] }
    return isConfirmed({ title, text, isTyped: true, classes: ['large'], button })
  }

  /** Shows a file in another window, or saves it. */
  async download(address: string, securityLevel?: SecurityLevel, file: File = null, isSaved = false) {
    // Without agreement this resolves quietly and nothing opens, so callers can't tell the two
    // outcomes apart.
    if (await this.isAgreed(securityLevel)) await this.forceDownload(address, file, isSaved)
  }

  /**
   * Asks nothing itself; a caller that comes here directly skips the question about
   * confidentiality.
   */
  async forceDownload(address: string, file: File = null, isSaved = false) {
    const target = toAbsolute(address)
    // The preview needs the record for its name and type, so iOS without a record goes on to
    // `openUrl`. Its module is loaded only at this point.
    if (file && QVDevice.getDevice().platform === 'ios') return (await import('./preview')).preview(target, file)
    return isSaved ? Config.openUrl(target, '_blank', true, file?.name ?? '') : Config.openUrl(target)
  }

  private completeAddress(address: string | null | undefined, base: string) {
    if (!address) return undefined
    return picture.read(address.startsWith('download') ? base + address : address)
  }

  private forgeInternalPath(file: Partial<FileAttachment>, options: AddressOptions) {
    return `download/attachments/${file.id}/internal.json?${this.forgeQuery(file, options)}`
  }

  private forgeQuery(file: Partial<FileAttachment>, { isFull = false, source = null }: AddressOptions) {
    // A given source wins; null or undefined falls back to the type. Any listed video type gets
    // `mp4`, even `video/quicktime`, and other files get the text `null`.
    return `isFull=${isFull}&source=${source ?? (this.isVideoAttachment(file) ? 'mp4' : null)}`
  }
}

export const Attachment = new AttachmentService()
