import { reactive } from 'vue'
import { quietly, type ErrorBody } from '@/core/http'
import { isOutdated } from '@/core/sending/outcomes'
import { sendFresh } from '@/core/sending/writes'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { toAddressLines } from '@/components/ui/form/addresses'
import type { Changes } from '@/services/differences'
import { confirmParticipants } from '@/services/workspaces/newReaders'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

const lists = ['writers', 'followers', 'admins'] as const
export type ListName = (typeof lists)[number]
type Addresses = Partial<Record<ListName, string[]>>

/** Addresses, one a line. */
export interface Participants {
  id: number
  writers: string
  followers: string
  /** Not there where nobody else may manage the posts. */
  admins?: string
}

/** Addresses that belong to nobody. */
interface Unknown {
  remaining_writers?: string[]
  remaining_followers?: string[]
  remaining_admins?: string[]
}

/** The lists that there are, and a field for each line of them: "writers lea@demo.test". */
type Fields = { id: number; lists: ListName[] } & Record<`${ListName} ${string}`, true | null>

const toText = ({ users }: { users: string[] }) => users.join('\n')
/** Phones put in what was copied as if it had been typed. */
const toLines = (text: string) => toAddressLines(text).split('\n').filter(Boolean)
const getLists = (participants: Participants) => lists.filter((name) => participants[name] !== undefined)
const toAddresses = (participants: Participants): Addresses =>
  Object.fromEntries(getLists(participants).map((name) => [name, toLines(participants[name]!)]))

const hasManagers = ({ workspace_form, everyone_can_export, post_status }: Workspace) =>
  Boolean((workspace_form && !everyone_can_export) || post_status?.length)

interface Opened {
  workspace: Workspace
  /** Called after each change, also of a part. */
  follow: () => unknown
  unknown: Unknown
  /** The lists in which these stand. */
  refused?: Participants
  /** By address: of those who were found by name. */
  names: Record<string, string>
}

/** Who writes in a workspace, who reads it, and who looks after it. */
class ParticipantEditorService extends EditPanel<Participants, unknown, Opened> {
  constructor(
    name: string,
    private readonly hasManagers: (workspace: Workspace) => boolean,
    /** What is sent along with the lists. */
    private readonly readRecord: (id: number) => Promise<object> = async () => ({}),
  ) {
    super({
      name,
      onlyExisting: true,
      load: (participants) => this.readAgain(participants),
      confirm: (after, before, { workspace, names }) =>
        confirmParticipants(workspace, toAddresses(after), toAddresses(before!), names),
      save: (participants, opened) => this.store(participants, opened),
      done: 'UI_SAVED',
    })
  }

  show(workspace: Workspace, follow: () => unknown = () => {}) {
    const about = reactive({ workspace, follow, unknown: {}, names: {} })
    return this.edit(() => this.read(workspace.id, this.hasManagers(workspace)), { about })
  }

  private readAgain({ id, admins }: Participants) {
    return this.read(id, admins !== undefined)
  }
  private async read(id: number, withManagers: boolean): Promise<Participants> {
    const [writers, followers, admins] = await Promise.all([
      WorkspaceAdministration.getWriterEmails(id),
      WorkspaceAdministration.getFollowerEmails(id),
      withManagers ? WorkspaceAdministration.getAdmins(id) : null,
    ])
    // What isn't known isn't sent either: an empty field would take everybody their right.
    const areKnown = admins?.users.every(Boolean)
    return { id, writers: toText(writers), followers: toText(followers), ...(areKnown && { admins: toText(admins!) }) }
  }

  /** People who are known get their rights, even if other addresses are unknown. For those, the dialog stays open. */
  private async store(participants: Participants, opened: Opened) {
    opened.unknown = {}
    const isRefusal = ({ status, data }: ErrorBody) =>
      status === 400 && Boolean((data as { content?: object })?.content)
    try {
      const record = await this.readRecord(participants.id)
      const rules = { ...record, id: participants.id, ...toAddresses(participants) }
      await quietly(
        sendFresh(() => WorkspaceAdministration.putWorkspaceRules(rules)),
        isRefusal,
      )
    } catch (failure) {
      if (isOutdated(failure)) throw failure // they are sent again
      const isPartial = isRefusal(failure as ErrorBody)
      if (isPartial) {
        opened.unknown = (failure as { data: { content: Unknown } }).data.content
        opened.refused = participants
      }
      // Perhaps they are stored also when only the answer was lost.
      const known = isPartial ? this.withoutUnknown(participants, opened.unknown) : null
      const stored = await quietly(this.readAgain(participants)).catch(() => known)
      if (stored) this.goOnFrom(stored, participants)
      throw failure
    } finally {
      opened.follow()
    }
  }

  /** Whoever closes the lists as they were refused has read which addresses nobody has, and loses none of the others. */
  override isChanged() {
    const { about, model } = this
    return super.isChanged() && lists.some((name) => about?.refused?.[name] !== model?.[name])
  }

  private withoutUnknown(participants: Participants, remaining: Unknown) {
    const fields = this.toFields(participants)
    for (const name of lists)
      for (const address of remaining[`remaining_${name}`] ?? []) delete fields[`${name} ${address}`]
    return this.fromFields(fields)
  }

  /**
   * Each address counts by itself, so that two people can add somebody at the same time, and a draft holds only those
   * that have come or gone.
   */
  protected override toFields(participants: Participants) {
    const lines = Object.entries(toAddresses(participants)).flatMap(([name, addresses]) =>
      addresses.map((address) => [`${name} ${address}`, true]),
    )
    return { id: participants.id, lists: getLists(participants), ...Object.fromEntries(lines) } as Fields
  }
  protected override findChanges({ original, model }: Record<'original' | 'model', Participants>) {
    const changes: Changes = { before: {}, after: {} }
    for (const name of lists.filter((each) => original[each] !== model[each])) {
      const [before, after] = [original, model].map((record) => new Set(toLines(record[name] ?? '')))
      for (const address of new Set([...before, ...after])) {
        if (before.has(address) === after.has(address)) continue
        changes.before[`${name} ${address}`] = before.has(address) || null
        changes.after[`${name} ${address}`] = after.has(address) || null
      }
    }
    return Object.keys(changes.after).length ? changes : null
  }
  protected override fromFields({ id, lists: given, ...lines }: Fields) {
    const addresses: Addresses = Object.fromEntries(given.map((name) => [name, []]))
    for (const [line, isListed] of Object.entries(lines)) {
      const index = line.indexOf(' ')
      if (isListed) addresses[line.slice(0, index) as ListName]?.push(line.slice(index + 1))
    }
    return { id, ...Object.fromEntries(given.map((name) => [name, addresses[name]!.join('\n')])) } as Participants
  }
}

export const ParticipantEditor = new ParticipantEditorService('users_workspace_form', hasManagers)

/** The same for administrators, who name managers everywhere and send the whole workspace. */
export const ParticipantAdministration = new ParticipantEditorService(
  'admin_users_workspace_form',
  () => true,
  (id) => WorkspaceAdministration.getWorkspace(id),
)
