/*
 * Looks up users and employees by typed text and reports users to the server. Each method passes
 * its request to `Http` with the shape expected of the answer, and the class keeps no state of its
 * own.
 */
import { list, number, person, shape } from '@/core/answerShapes'
import { withoutAccents } from '@/core/accents'
import { Http } from '@/core/http'
import type { Employee, UserRecord, UserRef } from '@/core/user/records'

const employees = list(shape<Employee>({}))

/** Finds people, and reports them. */
class PeopleService {
  /**
   * Accents are removed from the criteria here, while both employee searches send the text as
   * typed. The brackets belong to the parameter's name, under which the excluded ids travel as a
   * list.
   */
  findUsersByCriteria(criteria: string, excludedIds?: number[], onlyEnabledUsers = true) {
    const params = { criteria: withoutAccents(criteria), onlyEnabledUsers, 'excludedUserIds[]': excludedIds }
    return Http.get<UserRef[]>('/users/autocomplete', { params, isTyped: true, reads: list(person) })
  }

  findEmployeeByCriteria(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return Http.get('/employees/autocomplete', { params, isTyped: true, reads: employees })
  }

  findEmployeeByCriteriaV2(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return Http.get('/employees/autocomplete/v2', { params, isTyped: true, reads: employees })
  }

  report(user_id: number) {
    type Answer = { user_reported?: Pick<UserRecord, 'id'>; removed?: number }
    const reads = shape<Answer>({ removed: number })
    return Http.post('/users/reports', { user_id }, { doubles: false, reads })
  }
}

export const People = new PeopleService()
