import { Panel } from '@/core/modal/panel'
import type { UserRef } from '@/core/user/records'
import { getRange, toPeriod, type DateRange } from '@/services/search/period'
import type { SearchCriteria } from '@/services/search/records'

const toDay = (date?: string | null) => date?.slice(0, 10) || null

/** The dialog in which a search gets its order, period, author and workspace. It works on a copy. */
class SearchFilterService extends Panel<SearchCriteria> {
  filters: SearchCriteria = {}
  dateRange: DateRange | null = null
  documentMode = false
  /** Whom somebody has chosen last: the address of the search only has the id. */
  author: UserRef | null = null

  createPanel(criteria: SearchCriteria, documentMode = false) {
    this.filters = { ...criteria, start: toDay(criteria.start), end: toDay(criteria.end) }
    this.documentMode = documentMode
    this.isRangeSelected()
    return this.ask()
  }

  isRangeSelected() {
    this.dateRange = getRange(this.filters.start, this.filters.end)
  }

  selectRange(range: DateRange) {
    this.dateRange = range
    Object.assign(this.filters, toPeriod(range))
  }

  protected override forget() {
    this.filters = {}
  }
}

export const SearchFilter = new SearchFilterService('search_filter')
