import type { Dialog } from '@/core/modal/modal'

/** Who takes part in a workspace, and what its owner may change of it. */
export const dialogs: Dialog[] = [
  { modalName: 'workspace_contributors', component: () => import('./WritersDialog.vue') },
  { modalName: 'workspace_followers', component: () => import('./FollowersDialog.vue') },
  { modalName: 'workspace_edit', component: () => import('./SettingsDialog.vue') },
  { modalName: 'users_workspace_form', component: () => import('./ParticipantsEditorDialog.vue') },
]
