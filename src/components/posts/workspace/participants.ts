/*
 * Opens the dialog of a workspace's writers or followers and keeps the request for each list while
 * the same workspace is shown. The kind chooses both the dialog and the loader, and a second look
 * at a list reuses its request.
 */
import { reactive, toRaw } from 'vue'
import { Modal } from '@/core/modal/modal'
import { sendRequest, type Request } from '@/core/request'
import type { Workspace, WorkspaceUsers } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

export type ParticipantKind = 'writers' | 'followers'

const kinds = {
  writers: { modalName: 'workspace_contributors', load: (id: number) => WorkspaceAdministration.getWriters(id) },
  followers: { modalName: 'workspace_followers', load: (id: number) => WorkspaceAdministration.getFollowers(id) },
}

/** The people who write in a workspace, or who read it. A screen asks for each list once. */
class ParticipantsService {
  workspace: Workspace | null = null
  lists: Partial<Record<ParticipantKind, Request<WorkspaceUsers>>> = {}

  show(kind: ParticipantKind, workspace: Workspace) {
    // Read through the reactive service, the workspace is a proxy and never identical to the plain
    // object. Without toRaw the same workspace would look new at each call and its lists would be
    // dropped.
    if (toRaw(this.workspace) !== toRaw(workspace)) Object.assign(this, { workspace, lists: {} })
    const { load, modalName } = kinds[kind]
    this.lists[kind] ??= sendRequest(() => load(workspace.id))
    Modal.open(modalName)
  }
}

export const Participants = reactive(new ParticipantsService()) as ParticipantsService
