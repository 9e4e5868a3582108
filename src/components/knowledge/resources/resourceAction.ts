import { Carousel } from '@/components/files/carousel/carousel'
import { SecureDocument } from '@/components/files/secureDocument/secureDocument'
import { VideoView } from '@/components/files/videoView/videoView'
import { Config } from '@/core/config/config'
import { quietly } from '@/core/http'
import { later } from '@/core/later'
import { runAction } from '@/core/navbar/actions'
import { go } from '@/core/router/router'
import { findState } from '@/core/page/links'
import { Attachment } from '@/services/files/attachment/attachment'
import type { SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

function openFile(resource: SharedResource) {
  const { attachment } = resource
  if (!attachment) return
  if (Attachment.isVideoAttachment(attachment)) return VideoView.show({ attachment: { ...attachment, resource } })
  if (SharedDocuments.isSecurityLevelReadonly(resource)) return SecureDocument.show({ document: attachment })
  if (!Attachment.isImageAttachment(attachment))
    return Attachment.download(SharedDocuments.getAttachmentUrl(attachment)!, 0, attachment)
  Carousel.initCarouselState()
  Object.assign(Carousel, { images: [attachment], index: 0 })
  later(() => Carousel.show())
}

/** Another site may have a page at an address like one of ours: only our own hosts lead to a screen. */
const isOurs = ({ host, hostname }: URL) =>
  host === location.host || (hostname !== location.hostname && Config.hostnames.includes(hostname))

const opened = ['http:', 'https:', 'mailto:', 'tel:']

function openLink(link?: string | null) {
  if (!link || !URL.canParse(link)) return
  const url = new URL(link)
  if (!opened.includes(url.protocol)) return
  const found = isOurs(url) ? findState(link) : null
  if (found) go(found.state, found.params)
  else Config.openUrl(link)
}

function openComposer({ action }: SharedResource) {
  const { workspace, category } = action ?? {}
  // Where both are named, the category decides.
  if (category) runAction('openComposer', { category: { value: category.id } })
  else if (workspace) runAction('openComposer', { workspace: { category: workspace.category, value: workspace.id } })
}

/** Shows, plays or fetches a file, follows a link, or lets the reader write where an action leads. */
export function resourceAction(resource: SharedResource) {
  if (SharedDocuments.isFile(resource)) return openFile(resource)
  if (resource.type !== 'link' && resource.type !== 'action') return
  // Nobody waits for the count, or hears that it has failed.
  quietly(SharedDocuments.saveHistory(resource)).catch(() => {})
  if (resource.type === 'link') openLink(resource.link)
  else openComposer(resource)
}
