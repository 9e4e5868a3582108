import { Http } from '@/core/http'
import { list } from '@/core/answerShapes'
import { userShape } from '@/core/user/records'
import { employeeShape, employeeV2Shape, userListPageShape } from './records'

/** Filters that only the back office uses. */
interface AccountFilters {
  fromAdmin?: boolean
  onlyDisabled?: boolean
  onlyExternal?: boolean
  onlyAdmins?: boolean
  role?: string | null
}

interface StaffFilters {
  page?: number
  query?: string | null
  letter?: string | null
  /** The ids of the levels, joined by ",". */
  levels?: string | null
  /** Asks for the page that contains this person. */
  employeeId?: number | null
}

const toParams = ({ page = 1, query, letter, levels, employeeId }: StaffFilters) => ({
  page,
  letter,
  query,
  levels,
  employee_id: employeeId,
})

/** The people of the platform, and those of the staff register. */
class DirectoryService {
  getAllUsers(letter: string | null, page: number, filters: AccountFilters = {}) {
    const { fromAdmin = false, onlyDisabled = false, onlyExternal = false, onlyAdmins = false, role } = filters
    const params = { letter, page, fromAdmin, onlyDisabled, onlyExternal, onlyAdmins, role }
    return Http.get('/users', { params, reads: userListPageShape })
  }

  /** Each page has 45 entries; a shorter one is the last. */
  getAllEmployees(filters: StaffFilters) {
    return Http.get('/employees.json', { params: toParams(filters), reads: list(employeeShape) })
  }

  getAllEmployeesV2(filters: StaffFilters) {
    return Http.get('/employees/v2', { params: toParams(filters), reads: list(employeeV2Shape) })
  }

  getUserProfile(id: number) {
    return Http.get('/user', { params: { id }, reads: userShape })
  }
}

export const Directory = new DirectoryService()
