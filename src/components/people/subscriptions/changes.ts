import { reactive, toRaw } from 'vue'
import { tell } from '@/core/alert/questions'
import type { UserRecord, WorkspaceRule } from '@/core/user/records'
import { act, isActing } from '@/services/actions'
import { findRule, mayChange, rights, type Right } from '@/services/workspaces/subscriptions'
import type { Workspace, WorkspaceSubscription } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'

/** Changes the person's own rights. Rights that depend on a changed one follow it, with one notice for all. */
class SubscriptionChanges {
  constructor(
    private readonly user: UserRecord,
    private followed: WorkspaceSubscription[],
  ) {}

  get rules(): WorkspaceRule[] {
    return this.user.workspaces_rules ?? []
  }

  isFollowed({ id }: Workspace) {
    return toRaw(this.followed).some(({ workspace_id }) => Number(workspace_id) === Number(id))
  }

  isBusy(workspace: Workspace) {
    return isActing(workspace, 'subscription')
  }

  mayChange(right: Right, workspace: Workspace) {
    const rule = findRule(this.rules, workspace)
    return Boolean(rule) && mayChange(right, workspace, rule)
  }

  async change(right: Right, workspace: Workspace) {
    if (!this.mayChange(right, workspace)) return
    if (await this.act(workspace, () => this.toggle(right, workspace))) tell('SETTINGS_SAVED')
  }

  async follow(workspace: Workspace) {
    if (!findRule(this.rules, workspace)?.is_readable) return
    if (await this.act(workspace, () => this.toggleFollow(workspace))) tell('SETTINGS_SAVED')
  }

  private act(workspace: Workspace, send: () => Promise<void>) {
    return act(workspace, 'subscription', { send })
  }

  private async toggle(right: Right, workspace: Workspace) {
    if (!this.mayChange(right, workspace)) return
    const rule = findRule(this.rules, workspace)!
    const isOn = !rule[right]
    await Workspaces.toggleUserWorkspaceRule(rule.id, rights.find(({ name }) => name === right)!.code, isOn)
    try {
      // Nobody mutes or follows what they don't read.
      if (right === 'is_readable' && !isOn) {
        if (rule.is_half_readable) await this.toggle('is_half_readable', workspace)
        if (this.isFollowed(workspace)) await this.toggleFollow(workspace)
      }
    } finally {
      rule[right] = isOn
    }
  }

  private async toggleFollow(workspace: Workspace) {
    const { id, name } = workspace
    if (this.isFollowed(workspace)) {
      await Workspaces.deleteWorkspaceUserSubscription(workspace, this.user)
      this.followed = this.followed.filter(({ workspace_id }) => Number(workspace_id) !== Number(id))
    } else {
      await Workspaces.postWorkspaceUserSubscription(workspace, this.user)
      this.followed = [...this.followed, { workspace_id: id, workspace_name: name }]
    }
  }
}

export type Subscriptions = SubscriptionChanges
export const createSubscriptions = (user: UserRecord, followed: WorkspaceSubscription[]) =>
  reactive(new SubscriptionChanges(user, followed)) as SubscriptionChanges
