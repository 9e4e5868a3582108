/*
 * Opens a configured link in the way its target asks for: as a popup, in place, or through
 * `Config.openUrl`. Pages of the platform are recognised first, so that they can be shown without
 * leaving it.
 */
import { Config } from '@/core/config/config'
import { runAction } from '@/core/navbar/actions'
import { go } from '@/core/router/router'
import { matchAddress } from '@/core/page/links'
import { User } from '@/core/user/user'

interface ExternalLink {
  link?: string | null
  linkTarget?: string | null
  popupTitle?: string | null
}

function openInternalPopup(url: URL, title?: string) {
  const match = matchAddress(url)
  if (match?.state !== 'auth.posts.post') return match && Config.openUrl(url.href)
  // A missing or unreadable id becomes NaN, which stops the preview just as a workspace the person
  // can't read does.
  const [post, workspace] = [match.params.post, match.params.workspace].map((id) => parseInt(id))
  if (post && workspace && User.isAllowToRead(workspace)) runAction('previewPost', { id: post, overrideTitle: title })
}

/** Opens an address typed by an administrator. Does nothing if it isn't valid. */
export async function openExternalLink({ link, linkTarget, popupTitle }: ExternalLink) {
  // Without a base, a relative address such as "/news" can't be parsed and is ignored.
  if (!link || !URL.canParse(link)) return
  const url = new URL(link)
  const isInternal = Config.isInternalLink(url)
  const title = popupTitle ?? undefined
  if (linkTarget === '_popup') {
    if (isInternal) openInternalPopup(url, title)
    else if (!(await runAction('playMedia', { url: link, title }))) Config.openUrl(link)
  } else if (linkTarget === '_self') {
    const match = isInternal ? matchAddress(url) : null
    if (match) go(match.state, match.params)
    else Config.openUrl(link, '_self')
  } else Config.openUrl(link)
}
