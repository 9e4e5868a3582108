import { Config } from '@/core/config/config'
import { forgePictureUrl } from '@/core/namedPictures'
import { RoleStore } from '@/core/roles'
import { go, href } from '@/core/router/router'
import type { UserRecord, UserRef } from './records'

export type Reviewing = { id?: number } & Partial<
  Pick<UserRecord, 'campaign_restricted_targets' | 'missions_manager_levels_ids'>
>

const campaignManagerRoles = ['ROLE_RS', 'ROLE_SURVEY', 'ROLE_PRODUCT', 'ROLE_RECRUITING']

/**
 * What a person may do. While an administrator assists somebody, `getUserObject` returns the assisted person and `user`
 * the administrator, so each method chooses whom it means.
 */
export class UserPermissions {
  user: UserRecord | null = null
  switchedUser: UserRecord | null = null
  /**
   * Increases with each new picture of the person. Its address may stay the same, and browsers would show the old one.
   */
  pictureVersion = 0

  getUserObject(): UserRecord | null {
    return this.switchedUser ?? this.user
  }

  /** While an administrator assists somebody, the store holds that person's roles: the server refuses what others allow. */
  userHasRole(name: string) {
    return RoleStore.has(name) || (!this.switchedUser && (this.user?.roles?.includes(name) ?? false))
  }

  /** Every one of the roles. */
  hasRole(names: string | string[]) {
    return [names].flat().every((name) => this.userHasRole(name))
  }

  hasAtLeastOneRole(names: string[]) {
    return names.some((name) => this.userHasRole(name))
  }

  isInternal() {
    return this.userHasRole('ROLE_INTERNAL')
  }

  hasQV() {
    return this.userHasRole(this.isInternal() ? 'HAS_QV' : 'HAS_QV_EXTERNAL')
  }

  isAdminQV() {
    return this.hasAtLeastOneRole(campaignManagerRoles)
  }

  isAdmin() {
    return this.hasAtLeastOneRole(['ROLE_ADMIN', 'ROLE_SUPER_ADMIN'])
  }

  isSuperAdmin() {
    return this.userHasRole('ROLE_SUPER_ADMIN')
  }

  isBlogAdmin() {
    return this.userHasRole('ROLE_ADMIN_BLOG')
  }

  hasSuperMissionRole() {
    return this.userHasRole('ROLE_SUPER_MISSION')
  }

  hasTrophies() {
    return this.userHasRole('HAS_TROPHIES')
  }

  hasRanking() {
    return this.hasQV() && !this.hasRole('HAS_HIDE_REWARDS_COUNT') && !Config.hide_ranking
  }

  isAllowToRead(workspaceId: number) {
    const rules = this.getUserObject()?.workspaces_rules
    return rules?.some((rule) => rule.workspace_id === workspaceId && rule.is_readable === true) ?? false
  }

  isAllowToWrite(workspaceId: number) {
    const rules = this.user?.workspaces_rules
    return rules?.some((rule) => rule.workspace_id === workspaceId && rule.is_writable === true) ?? false
  }

  /** The person follows the workspace silently: its posts stay out of their general feed. */
  isHalfSubscribedToWorkspace(workspaceId: number) {
    const rules = this.user?.workspaces_rules
    return rules?.some((rule) => rule.workspace_id === workspaceId && rule.is_half_readable === true) ?? false
  }

  isAllowToHalfRead(workspaceId: number) {
    return this.isHalfSubscribedToWorkspace(workspaceId)
  }

  hasWriteAccess() {
    return this.user?.workspaces_rules?.some((rule) => rule.is_writable) ?? false
  }

  isSubscribedToCampaign(campaignId: number) {
    return this.user?.campaign_subscriptions?.some((entry) => Number(entry.campaign_id) === campaignId) ?? false
  }

  isSubscribedToCampaignByType(campaignId: number, type: number) {
    const subscriptions = this.user?.campaign_subscriptions
    return (
      subscriptions?.some((entry) => Number(entry.campaign_id) === campaignId && Number(entry.type) === type) ?? false
    )
  }

  /**
   * Whether somebody validates missions, for some stores or for everybody. For a reader with the role ROLE_SUPER_MISSION, this
   * is true whoever is asked about.
   */
  isReviewer(person: Reviewing | null = this.getUserObject()) {
    const target = person?.campaign_restricted_targets?.ROLE_MISSION
    const isEverybody = target === 0 || (typeof target === 'string' && target.trim() !== '' && Number(target) === 0)
    return Boolean(person?.missions_manager_levels_ids?.length) || this.hasSuperMissionRole() || isEverybody
  }

  canSeeSlots() {
    const user = this.getUserObject()
    return Boolean(user?.isTrackContrib || user?.isTrackAdmin || user?.isTrackModerator)
  }

  hasRestrictedLevelConfigs() {
    return Boolean(this.user?.restrictedLevelConfigs?.length)
  }

  /** Some servers write an id as text. */
  isMe(userId?: number | string | null) {
    return Number(this.getUserObject()?.id) === Number(userId)
  }

  getProfileLink(user: Pick<UserRef, 'id'>) {
    const target = this.getProfileTarget(user)
    return target && href(target.state, target.params)
  }

  goToProfileLink(user: Pick<UserRef, 'id'>) {
    const target = this.getProfileTarget(user)
    if (target) go(target.state, target.params)
  }

  /**
   * Posts, comments and lists contain copies of people's records. For the signed-in person, this returns the current
   * one.
   */
  getCurrent(user?: Partial<UserRef> | null) {
    return user?.id && this.isMe(user.id) ? this.getUserObject() : user
  }

  getAvatar(user: Partial<UserRef> | null = this.getUserObject()) {
    const { image_profile_name, image_profile } = this.getCurrent(user) ?? {}
    const address = this.forgeAvatarUrl(image_profile_name || image_profile)
    return this.pictureVersion && user?.id && this.isMe(user.id) ? `${address}#${this.pictureVersion}` : address
  }

  forgeAvatarUrl(fileName?: string | null) {
    return forgePictureUrl('user/avatar', fileName)
  }

  getLang() {
    return this.user?.lang || Config.language
  }

  private getProfileTarget({ id }: Pick<UserRef, 'id'>) {
    if (this.isMe(id)) return { state: 'auth.my-profile', params: {} }
    return !id || this.userHasRole('ROLE_HIDE_LIST_USERS') ? null : { state: 'auth.profile', params: { userId: id } }
  }
}
