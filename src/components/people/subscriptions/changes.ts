/*
 * Switches a person's rights in a workspace, and whether they follow it. Both kinds of change go
 * through `choose`, which gets the old and new value, a way to show it and a way to send it. The
 * rules on the user record and the `followed` list are the shared state, and giving up reading
 * also clears what depends on it.
 */
import { reactive, toRaw } from 'vue'
import type { UserRecord, WorkspaceRule } from '@/core/user/records'
import { choose } from '@/services/choices'
import { findRule, mayChange, rights, type Right } from '@/services/workspaces/subscriptions'
import type { Workspace, WorkspaceSubscription } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'

/** Changes the person's own rights. The server keeps those of a data feed in one record. */
class SubscriptionChanges {
  constructor(
    private readonly user: UserRecord,
    private followed: WorkspaceSubscription[],
  ) {}

  get rules(): WorkspaceRule[] {
    return this.user.workspaces_rules ?? []
  }

  /**
   * The ids are compared as numbers, so "12" and 12 match. toRaw spares a proxy for each entry;
   * the view still updates, because setFollowed replaces the whole array instead of changing it in
   * place.
   */
  isFollowed({ id }: Workspace) {
    return toRaw(this.followed).some(({ workspace_id }) => Number(workspace_id) === Number(id))
  }

  mayChange(right: Right, workspace: Workspace) {
    const rule = findRule(this.rules, workspace)
    return Boolean(rule) && mayChange(right, workspace, rule)
  }

  async change(right: Right, workspace: Workspace) {
    const rule = findRule(this.rules, workspace)
    if (!rule || !mayChange(right, workspace, rule)) return
    const isStored = await this.setRight(rule, right, workspace, !rule[right], 'SETTINGS_SAVED')
    // The rule already holds the new value here, so this goes on only when reading has just been
    // switched off.
    if (!isStored || right !== 'is_readable' || rule.is_readable) return
    // Nobody mutes or follows what they don't read.
    const mayMute = mayChange('is_half_readable', workspace, { ...rule, is_readable: true })
    // Neither follow-up is awaited or passes a `done` text, so the person gets one message for the
    // one thing they pressed.
    if (rule.is_half_readable && mayMute) void this.setRight(rule, 'is_half_readable', workspace, false)
    if (this.isFollowed(workspace)) void this.setFollowed(workspace, false)
  }

  async follow(workspace: Workspace) {
    if (findRule(this.rules, workspace)?.is_readable)
      await this.setFollowed(workspace, !this.isFollowed(workspace), 'SETTINGS_SAVED')
  }

  private setRight(rule: WorkspaceRule, right: Right, workspace: Workspace, isOn: boolean, done?: string) {
    const { code } = rights.find(({ name }) => name === right)!
    return choose(workspace, right, {
      from: Boolean(rule[right]),
      to: isOn,
      // The inner isOn hides the outer one: what is shown and sent is the value that `choose`
      // hands over.
      show: (isOn) => (rule[right] = isOn),
      send: (isOn) => Workspaces.toggleUserWorkspaceRule(rule.id, code, isOn),
      done,
      within: workspace,
    })
  }

  private setFollowed(workspace: Workspace, isFollowed: boolean, done?: string) {
    const { id, name } = workspace
    const others = () => this.followed.filter(({ workspace_id }) => Number(workspace_id) !== Number(id))
    return choose(workspace, 'follow', {
      from: this.isFollowed(workspace),
      to: isFollowed,
      // `others` is a function so that the list is read at this moment, which keeps changes made
      // to other workspaces meanwhile. Taking the workspace out before adding it prevents
      // duplicates.
      show: (isOn) => (this.followed = [...others(), ...(isOn ? [{ workspace_id: id, workspace_name: name }] : [])]),
      send: (isOn) => Workspaces.setFollowed(workspace, this.user, isOn),
      done,
      within: workspace,
    })
  }
}

export type Subscriptions = SubscriptionChanges
/**
 * Methods run on the proxy, so assigning `followed` reaches the view. The cast restores the class
 * type, whose private members the type of `reactive` drops.
 */
export const createSubscriptions = (user: UserRecord, followed: WorkspaceSubscription[]) =>
  reactive(new SubscriptionChanges(user, followed)) as SubscriptionChanges
