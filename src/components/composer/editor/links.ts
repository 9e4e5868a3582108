/*
 * Decides what a pasted address becomes on the form. findArticle recognises articles of the
 * platform, which attachArticle loads and attaches; any other address goes to Posts.getLinkInfo,
 * whose answer becomes form.link. When loading fails, the form keeps what it had and the user gets
 * a message.
 */
import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { quietly, type ErrorBody } from '@/core/http'
import { matchAddress } from '@/core/page/links'
import { t } from '@/core/translations/translate'
import type { EditedPost } from '@/services/composer/records'
import { Blog } from '@/services/knowledge/blog/blog'
import { Posts } from '@/services/posts/posts'

const articleStates = ['auth.blog.article', 'public.blog.article']

/**
 * The check has to come first, as new URL throws on text that it can't parse. The result is null
 * for outside addresses and for pages other than articles.
 */
function findArticle(address: string) {
  const url = Config.isHttpValid(address) ? new URL(address) : null
  const found = url && Config.isInternalLink(url) ? matchAddress(url) : null
  return found && articleStates.includes(found.state) ? found.params : null
}

async function attachArticle(form: EditedPost, id: number, slug: string) {
  try {
    Object.assign(form, { article: await quietly(Blog.getArticle(id, slug)), attach_article: true })
  } catch {
    tell('UI_ARTICLE_UNREACHABLE')
  }
}

/** The last address of a pasted text: an article of the platform is attached, anything else gets its preview. */
export async function handlePastedAddress(form: EditedPost, address: string) {
  const params = findArticle(address)
  if (params) return attachArticle(form, params.article, params.slug)
  Alert.showToast({ text: t('CHAT_CHANNEL_GENERATE_LINK'), duration: -1 })
  try {
    form.link = await quietly(Posts.getLinkInfo(address))
    Alert.hideToast()
  } catch (failure) {
    Alert.hideToast()
    const { status } = failure as ErrorBody
    // No status, 0 or 503 adds the text below the title; 404 shows the title alone.
    const mayComeLater = !status || status >= 500
    const text = mayComeLater ? t('POST_REPORT_FAIL') : null
    Alert.showToast({ title: t('UI_LINK_UNREAD'), text, duration: 3500 })
  }
}
