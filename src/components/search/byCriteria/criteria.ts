import { ask } from '@/core/alert/questions'
import { go, isWithin, Route, type Params } from '@/core/router/router'
import { User } from '@/core/user/user'
import { SearchFilter } from '@/components/search/searchFilter/searchFilter'
import type { SearchCriteria } from '@/services/search/records'

type Mode = 'posts' | 'documents' | 'users'
const modes: Mode[] = ['posts', 'documents', 'users']

export const getMode = () => modes.find((mode) => isWithin(`auth.search.${mode}`)) ?? 'posts'

/** What the server is to narrow the search to; what nobody has chosen is left out. */
export const toFilters = ({ orderBy, start, end, user, workspace }: Params) => ({
  orderBy,
  start,
  end,
  user,
  workspace,
})

/** The criteria of the address. */
const getCriteria = (): SearchCriteria => {
  const { params } = Route
  return { ...toFilters(params), q: params.q ?? '', orderBy: params.orderBy ?? 'pertinence' }
}

const labels = { posts: 'SEARCH_TAB_ACTUALITY', documents: 'SEARCH_TAB_DOCUMENTS', users: 'SEARCH_TAB_USERS' }
const maySeePeople = () => User.hasRole('ROLE_INTERNAL') && !User.hasRole('ROLE_HIDE_LIST_USERS')

/** The same search for other things begins at its first page. */
export const getTabs = () =>
  modes
    .filter((mode) => mode !== 'users' || maySeePeople())
    .map((mode) => ({ mode, label: labels[mode], state: `auth.search.${mode}`, params: { ...getCriteria(), page: 1 } }))

export async function openFilterPanel() {
  const mode = getMode()
  const filters = await ask(SearchFilter.createPanel(getCriteria(), mode === 'documents'))
  if (filters) go(`auth.search.${mode}`, { ...Route.params, ...filters, page: 1 })
}
