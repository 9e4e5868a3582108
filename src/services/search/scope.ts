import { choice, isFirstChosen } from '@/core/alert/questions'
import { isWithin, Route } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { Tags } from '@/services/posts/tags/tags'
import { Categories } from '@/services/workspaces/categories/categories'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { SearchScope } from './records'

const ask = (text: string, confirm: string, cancel: string) =>
  isFirstChosen({
    title: t('TOP_SEARCH'),
    text,
    button: { ...choice(confirm), autofocus: true },
    cancelButtonLabel: t(cancel),
  })

/** A query of digits may be the id of a post. */
export const isPostId = (query: string) => /^\d+$/.test(query)

export const askForPost = (postId: string, confirm = 'SEARCH_CONFIRM', cancel = 'SEARCH_EVERYWHERE') =>
  ask(tHtml('SEARCH_POST_BY_ID', { postId }), confirm, cancel)

const scopes = {
  workspace: async (id: number) => {
    const { name } = await Workspaces.getWorkspaceInfos(id, true)
    return tHtml('SEARCH_ONLY_WORKSPACE', { workspaceName: name })
  },
  category: async (id: number) =>
    tHtml('SEARCH_ONLY_CATEGORY', { categoryName: (await Categories.getCategory(id)).name }),
  tag: async (id: number) => tHtml('SEARCH_ONLY_TAG', { tagName: (await Tags.getTag(id)).name }),
}
type Scope = keyof typeof scopes

/**
 * On the page of a workspace, category or tag, asks whether to search only there. Rejects when the question is closed.
 */
export async function askForScope(offered: Scope[] = ['workspace', 'category', 'tag']): Promise<SearchScope> {
  const { params } = Route
  // Articles have categories of their own.
  const scope = isWithin('auth.blog.**') ? null : offered.find((name) => params[name])
  if (!scope) return {}
  const text = await scopes[scope](params[scope])
  return (await ask(text, 'SEARCH_CONFIRM', 'SEARCH_EVERYWHERE')) ? { [scope]: params[scope] } : {}
}
