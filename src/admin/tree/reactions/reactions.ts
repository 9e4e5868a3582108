/*
 * Manages the reactions that a workspace offers: listing, adding, changing and switching them on
 * or off. openReactions loads a ReactionList and opens the panel with it; the panel then reads and
 * saves through that list. Whatever the list takes over from the server is also handed to the open
 * workspace, so that both hold the same reactions.
 */
import { reactive } from 'vue'
import { icon } from '@/admin/fields/fields'
import type { OpenWorkspace } from '@/admin/tree/settings/settingsPanel'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, number, text, type FormField } from '@/components/ui/form/fields'
import { ask } from '@/core/alert/questions'
import { savedRecord } from '@/core/answerShapes'
import { choose } from '@/services/choices'
import { copyRecord } from '@/services/copyRecord'
import { Reaction } from '@/services/reactions/reactionSettings'
import { reactionShape, type WorkspaceReaction } from '@/services/reactions/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/** A new one has no position yet. */
type ReactionModel = Partial<Omit<WorkspaceReaction, 'order'>> & { order?: number | null }

/**
 * The server marks a reaction that is off by deleted_at; the switch in the list needs a plain yes
 * or no.
 */
const withSwitch = (reaction: WorkspaceReaction) => ({ ...reaction, enabled: !reaction.deleted_at })

/** The kinds of reaction that a workspace offers. Posts show them for ever: they are switched off, not deleted. */
class ReactionList {
  reactions: WorkspaceReaction[] = []
  private readonly id: number

  constructor(private readonly workspace: OpenWorkspace) {
    // The workspace must be stored already, since each request here needs its id.
    this.id = workspace.record.id!
  }

  async read() {
    return (await WorkspaceAdministration.getWorkspace(this.id)).reactions ?? []
  }
  /** Others may have changed them since the page was loaded. */
  async load() {
    this.take((await this.read()).map(withSwitch))
  }

  /**
   * The workspace gets its list through copyRecord, because toggle changes reactions in place
   * before they are stored.
   */
  private take(reactions: WorkspaceReaction[]) {
    this.reactions = reactions
    this.workspace.takeStored({ reactions: copyRecord(reactions) })
  }
  private put(reaction: WorkspaceReaction) {
    // A known id keeps its place, an unknown one gives -1 and goes to the end. Both ways make a
    // new array.
    const index = this.reactions.findIndex(({ id }) => id === reaction.id)
    this.take(index < 0 ? [...this.reactions, reaction] : this.reactions.with(index, reaction))
  }

  private send(reaction: ReactionModel) {
    return Reaction.postReaction({ ...(reaction as WorkspaceReaction), workspace: { id: this.id } })
  }

  async save(reaction: ReactionModel) {
    // Saving also switches a reaction on, even one that was off.
    const sent = { ...reaction, deleted_at: null, enabled: true }
    const saved = await savedRecord(this.send(sent), sent, reactionShape)
    // Without an id in the answer the reaction can't be placed in the list, so the whole list is
    // read again.
    if (saved.id) this.put(withSwitch({ ...saved, deleted_at: null }))
    else await this.load()
    return saved
  }

  toggle(reaction: WorkspaceReaction) {
    return choose(reaction, 'switch', {
      from: Boolean(reaction.enabled),
      to: !reaction.enabled,
      // Shows the choice at once, but the workspace hears of it only when it is stored.
      show: (enabled, isStored) => {
        Object.assign(reaction, { enabled, deleted_at: enabled ? null : new Date().toISOString() })
        if (isStored) this.take(this.reactions)
      },
      // Switching on sends the whole reaction without its deletion date; switching off needs just
      // the id.
      send: (enabled): Promise<unknown> =>
        enabled ? this.send({ ...reaction, deleted_at: null }) : Reaction.disableReaction(reaction.id),
      done: (enabled) => (enabled ? 'UI_REACTION_ENABLED_AGAIN' : 'UI_REACTION_DISABLED'),
    })
  }
}

const createBlank = (): ReactionModel => ({ name: '', icon: '', color: '', order: null })

export const reactionPanel = new EditPanel<ReactionModel, WorkspaceReaction, ReactionList>({
  name: 'workspace_reactions',
  // Reads from the server rather than from the list, so the form starts with what others have
  // saved; a reaction that is gone gives undefined.
  load: async ({ id }, list) => (await list.read()).find((reaction) => reaction.id === id),
  save: (reaction, list) => list.save(reaction),
  next: createBlank,
  done: ({ id }) => (id ? 'UI_REACTION_CHANGED' : 'UI_REACTION_ADDED'),
})

export function openReactions(workspace: OpenWorkspace) {
  // The list is used through its reactive proxy, since changes made on the bare object would not
  // update the view.
  const about = reactive(new ReactionList(workspace)) as ReactionList
  // The blank form comes only after the list has loaded.
  const start = () => about.load().then(createBlank)
  return ask(reactionPanel.edit(start, { about, parent: workspace.record.id }))
}

export const getReactionFields = (): FormField<ReactionModel>[] => [
  icon('icon', 'UI_ICON', { required: true }),
  text('name', 'SEARCH_TABLE_HEADER_NAME', { required: true, isHalf: true }),
  number('order', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL', { required: true, isHalf: true }),
  color('color', 'UI_COLOUR', { required: true, props: { palette: Reaction.colors } }),
]
