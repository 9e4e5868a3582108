/*
 * Runs the dialog in which people switch reading, writing and muting for each workspace. Opening
 * it starts a load that fills in the person's own rights where the server left them out; each
 * switch then writes to the dialog's rule and to the person's record alike. The `switches` table
 * says who may press what, and with which text.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { onlyLatest } from '@/core/request'
import type { WorkspaceRule } from '@/core/user/records'
import { User } from '@/core/user/user'
import { choose } from '@/services/choices'
import { findRule, rights, type Right } from '@/services/workspaces/subscriptions'
import type { AuthorizedWorkspaceRules, Workspace } from '@/services/workspaces/records'
import { WorkspaceLists } from '@/services/workspaces/lists'
import { Workspaces } from '@/services/workspaces/workspaces'

interface Switch {
  right: Right
  mayChange: (workspace: Workspace) => boolean
  /** What a press does while the person has the right, and while they don't. */
  on: string
  /**
   * Shown while the right is missing, so it offers to gain it; `on` offers to give it up.
   */
  off: string
  /** Says the same of a right that they can't change. */
  has: string
  lacks: string
}

export const switches: Switch[] = [
  {
    right: 'is_readable',
    // The workspace must allow the change. The second flag blocks only when it is false: if it is
    // null or absent, it counts as true.
    mayChange: (workspace) =>
      Boolean(workspace.subscription_management_read_by_user) && (workspace.is_user_in_ous_for_read_management ?? true),
    on: 'I_DONT_WANT_READ_DF',
    off: 'I_WANT_READ_DF',
    has: 'I_AM_READER',
    lacks: 'I_AM_NOT_READER',
  },
  {
    right: 'is_writable',
    mayChange: (workspace) =>
      Boolean(workspace.subscription_management_write_by_user) &&
      (workspace.is_user_in_ous_for_write_management ?? true),
    on: 'I_DONT_WANT_WRITE_DF',
    off: 'I_WANT_WRITE_DF',
    has: 'I_AM_WRITER',
    lacks: 'I_AM_NOT_WRITER',
  },
  {
    right: 'is_half_readable',
    mayChange: ({ silent_mode }) => Boolean(silent_mode),
    on: 'I_DONT_WANT_SEMI_READ_DF',
    off: 'I_WANT_SEMI_READ_DF',
    has: 'I_AM_SEMI_WRITER',
    lacks: 'I_AM_NOT_SEMI_WRITER',
  },
]

type Rule = WorkspaceRule & { workspace: Workspace }
/**
 * The same workspace's rule on the signed-in person, looked up anew at each call; without a user
 * it searches an empty list.
 */
const findOwn = ({ workspace }: Rule) => findRule(User.getUserObject()?.workspaces_rules ?? [], workspace)

/**
 * One for the module, so that successive loads go through the same instance.
 */
const latest = onlyLatest()

/** The dialog in which people choose what they read, where they write, and what they mute. */
class ManageSubscriptionsService {
  /** By the category's id; null until they have loaded. */
  authorizedUserCategories: AuthorizedWorkspaceRules | null = null
  hasFailed = false

  /**
   * The dialog opens without waiting for the lists, so its view has to cope with null categories
   * and with `hasFailed`.
   */
  show() {
    this.load()
    Modal.open('manage-subscriptions')
  }

  load() {
    // Clears the last result first, or a second opening would begin with old rights or an old
    // failure.
    Object.assign(this, { authorizedUserCategories: null, hasFailed: false })
    // In the merge, the server's fields win and the person's fill the gaps: { workspace } with an
    // own { id: 7, is_readable: true } ends up with all three.
    return latest(
      WorkspaceLists.getAuthorizedWorkspaceRulesByUser(),
      (categories) => {
        // Some servers name only the workspaces: the rights stand on the person.
        for (const rule of Object.values(categories).flatMap(({ workspaceRules }) => workspaceRules))
          Object.assign(rule, { ...findOwn(rule), ...rule })
        // Assigned only after the merge, so the view never sees rules without their rights.
        this.authorizedUserCategories = categories
      },
      () => (this.hasFailed = true),
    )
  }

  updateWorkspaceRuleByUser(rule: Rule, right: Right) {
    const { code } = rights.find(({ name }) => name === right)!
    return choose(rule, right, {
      from: Boolean(rule[right]),
      to: !rule[right],
      // Both copies must change: the dialog draws `rule`, while a later load may fill its gaps
      // from the person's own. If they have no rule for this workspace, only the dialog's changes.
      show(isOn) {
        rule[right] = isOn
        const own = findOwn(rule)
        if (own) own[right] = isOn
      },
      send: (isOn) => Workspaces.toggleUserWorkspaceRule(rule.id, code, isOn),
      within: rule,
    })
  }

  cancel() {
    Modal.close('manage-subscriptions')
  }
}

/**
 * `load` assigns to `this`, which the view notices only when it is called on this proxy.
 */
export const ManageSubscriptions = reactive(new ManageSubscriptionsService()) as ManageSubscriptionsService
