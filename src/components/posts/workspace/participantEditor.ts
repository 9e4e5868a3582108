import { reactive } from 'vue'
import { showFirstFault } from '@/components/ui/controls/firstFault'
import { quietly, type ErrorBody } from '@/core/http'
import { askBeforeLeaving } from '@/core/start/leaving'
import { act } from '@/services/actions'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Request } from '@/core/request'
import { WorkspaceEditor } from './editor'

/** Addresses, one a line. */
export interface Fields {
  writers: string
  followers: string
  /** Not there where nobody else may manage the posts. */
  admins?: string
}

/** Addresses that belong to nobody. */
interface Unknown {
  remaining_writers?: string[]
  remaining_followers?: string[]
}

const toText = ({ users }: { users: string[] }) => users.join('\n')
const toLines = (text?: string) => text?.split('\n').filter(Boolean)

export const hasManagers = ({ workspace_form, everyone_can_export, post_status }: Workspace) =>
  Boolean((workspace_form && !everyone_can_export) || post_status?.length)

/** Who writes in a workspace, who reads it, and who looks after it. */
class ParticipantEditorService extends WorkspaceEditor<Fields> {
  hasFailed = false
  unknown: Unknown = {}
  private openings = 0

  show(request: Request<Workspace>) {
    this.request = request
    this.load()
    this.open()
  }

  async load() {
    const workspace = this.workspace!
    const { id } = workspace
    const opening = ++this.openings
    Object.assign(this, { fields: null, hasFailed: false, unknown: {} })
    try {
      const [writers, followers, admins] = await Promise.all([
        quietly(Workspaces.getWriterEmails(id)),
        quietly(Workspaces.getFollowerEmails(id)),
        hasManagers(workspace) ? quietly(Workspaces.getAdmins(id)) : null,
      ])
      const fields: Fields = { writers: toText(writers), followers: toText(followers) }
      // What isn't loaded isn't sent either: an empty field would take everybody their right.
      if (admins) fields.admins = toText(admins)
      if (opening === this.openings) this.edit(fields)
    } catch {
      if (opening === this.openings) this.hasFailed = true
    }
  }

  async save() {
    const { workspace, request, fields } = this
    const { writers, followers, admins } = fields!
    const rules = {
      id: workspace!.id,
      writers: toLines(writers),
      followers: toLines(followers),
      ...(admins !== undefined && { admins: toLines(admins) }),
    }
    this.unknown = {}
    const isRefusal = ({ status, data }: ErrorBody) =>
      status === 400 && Boolean((data as { content?: object })?.content)
    const isSaved = await act(this, 'save', {
      send: () =>
        quietly(Workspaces.putWorkspaceRules(rules), isRefusal).catch((failure: ErrorBody) => {
          if (!isRefusal(failure)) throw failure
          this.unknown = (failure.data as { content: Unknown }).content
        }),
    })
    if (!isSaved) return
    request!.send()
    if (!Object.keys(this.unknown).length) this.send()
    else showFirstFault()
  }
}

export const ParticipantEditor = reactive(
  new ParticipantEditorService('users_workspace_form'),
) as ParticipantEditorService

askBeforeLeaving({
  isThere: () => ParticipantEditor.hasChanges(),
  question: 'UI_DISCARD_CHANGES',
  forget: () => ParticipantEditor.forget(),
})
