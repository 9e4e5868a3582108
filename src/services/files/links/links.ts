import { Config } from '@/core/config/config'
import { matchAddress } from '@/core/page/links'
import { User } from '@/core/user/user'
import type { Link } from './records'

const trustedProviders = [
  'youtube',
  'linkedin',
  'deezer',
  'spotify',
  'dailymotion',
  'vimeo',
  'google drive',
  'wedia-group',
]
const restrictableProviders = ['facebook', 'instagram', 'twitter']
const photoExtensions = ['.jpg', '.jpeg', '.webp', '.gif', '.png']
const videoExtensions = ['.mp4', '.ogg', '.webm']

const findExtension = (address: string | null | undefined, extensions: string[]) =>
  extensions.find((extension) => address?.toLowerCase().includes(extension))

/** The state for an address of this platform; null for any other text. */
function findState(address: string) {
  if (!Config.isHttpValid(address)) return null
  const url = new URL(address)
  return Config.isInternalLink(url) ? matchAddress(url) : null
}

/** Shared links: where they lead, and which previews may be shown. */
class LinksService {
  /** Whether a provider's own HTML may be shown. */
  isTrusted(provider?: string | null) {
    const name = provider?.toLowerCase() ?? ''
    if (restrictableProviders.includes(name)) return !Config.isExternalDependencyRestricted(name)
    return trustedProviders.includes(name)
  }

  isPhotoFile(address?: string | null) {
    return Boolean(findExtension(address, photoExtensions))
  }

  isVideoFile(address?: string | null) {
    return Boolean(findExtension(address, videoExtensions))
  }

  getVideoType(address: string) {
    return `video/${findExtension(address, videoExtensions)?.slice(1)}`
  }

  /** The address of a preview's link. Outside links go through the server, which counts the clicks. */
  forgeLinkUrl({ id, url }: Pick<Link, 'id' | 'url'>, isOfCampaign = false) {
    if (isOfCampaign || findState(url)) return url
    return `${Config.apiUrl}/download/links/${id}/user/${User.getUserObject()?.id}`
  }

  /** The post that an address of this platform leads to. Ids that are no numbers are left out. */
  findPost(address: string) {
    const found = findState(address)
    if (found?.state !== 'auth.posts.post') return null
    const { workspace, post } = found.params
    return { workspaceId: parseInt(workspace, 10) || null, postId: parseInt(post, 10) || null }
  }
}

export const Links = new LinksService()
