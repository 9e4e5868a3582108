import { Http } from '@/core/http'
import type { UserListPage } from '@/services/people/directory/records'

/** What the platform finds for a text. */
class SearchService {
  getUsers(q: string, page = 1) {
    const filters = { fromAdmin: false, onlyDisabled: false, onlyExternal: false, onlyAdmins: false }
    return Http.get<UserListPage>('/search/users', { params: { q, page, ...filters } })
  }
}

export const Search = new SearchService()
