/*
 * Reads, saves and deletes the units, and counts the people whom workspaces and levels select.
 * Three of the reads share one private request and differ only in their filter; the others have
 * paths of their own.
 */
import { count, list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import {
  organizationalUnitMembershipShape,
  organizationalUnitShape,
  type OrganizationalUnit,
  type OrganizationalUnitForm,
} from './records'

/** Named parts of the staff that can be chosen as an audience. Users know them as user groups. */
class OrganizationalUnitsService {
  getAll() {
    return this.get()
  }

  getOnlyEntities() {
    return this.get({ onlyEntities: 1 })
  }

  getOnlyTargetable() {
    return this.get({ onlyTargetable: 1 })
  }

  getAllWithStaff() {
    return Http.get('/organizational/units/with/staff', { reads: list(organizationalUnitShape) })
  }

  /**
   * The answer is one object with three lists, not a single list of units.
   */
  getOrganizationalUnitsByUser(userId: number) {
    return Http.get('/organizational/units/by/user', { params: { userId }, reads: organizationalUnitMembershipShape })
  }

  /** Changes the unit if it has an id, otherwise creates one. */
  postOrganizationalUnit(organizationalUnit: OrganizationalUnitForm) {
    // The path for saving says `organizationals`, unlike that of the reads. A unit without an id
    // makes `doubles` true.
    return Http.post('/organizationals/units', { organizationalUnit }, { doubles: !organizationalUnit.id })
  }

  deleteOrganizationalUnit({ id }: Pick<OrganizationalUnit, 'id'>, seen?: string) {
    return Http.delete(apiPath`/organizational/unit/${id}`, { seen })
  }

  /**
   * The answer is a bare number, so `count` reads it directly.
   */
  countTotalCrossoverUsers(workspaces: number[], levels: number[]) {
    return Http.get('/total/users/crossover/count', { params: { workspaces, levels }, reads: count })
  }

  /**
   * Without parameters it asks for the units unfiltered, as `getAll` does.
   */
  private get(params = {}) {
    return Http.get('/organizational/units', { params, reads: list(organizationalUnitShape) })
  }
}

export const OrganizationalUnits = new OrganizationalUnitsService()
