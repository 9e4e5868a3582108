import { reactive } from 'vue'
import { translated } from '@/components/ui/form/fields'
import { mayGo } from '@/components/ui/editing/closing'
import { tell } from '@/core/alert/questions'
import { areChangesGivenUp } from '@/core/alert/unsavedChanges'
import { quietly } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { sendRequest, type Request } from '@/core/request'
import { readAnew } from '@/core/sending/readAnew'
import { act } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { confirmMove } from '@/services/workspaces/newReaders'

/** What plain posts have in place of answers. */
const parts = [
  { value: 'content', name: 'UI_CONTENT_POST' },
  { value: 'author', name: 'UI_AUTHOR_POST' },
  { value: 'attachments', name: 'UI_ATTACHMENTS_POST' },
]

export const nameInput = ({ id, label, label_render, type }: WorkspaceFormInput) =>
  `${label_render || label} / ${type} (ID: ${id})`
const getInputs = (workspace: Workspace) => workspace.workspace_form?.workspace_form_inputs ?? []

const toLines = (text: string) => text.split('\n').filter((line) => line.trim())
const toIds = (text: string) => toLines(text) as unknown[] as number[]
const isId = (line: string) => /^\s*\d+\s*$/.test(line)
/** What else was typed: without it, other posts would move than those that are meant. */
export const findStrangers = (text: string) => toLines(text).filter((line) => !isId(line))

/** What somebody fills in to move posts from one workspace to another, whose form may ask for other answers. */
class Move {
  from: Workspace | null = null
  to: Workspace | null = null
  /** By field of the destination. */
  inputMapping: Record<number, number | string | null> = {}
  selectedIds = ''
  excludedIds = ''
  /** What stood in the form when it was sent. */
  private moved = ''

  choose(side: 'from' | 'to', workspace: Workspace | null) {
    this[side] = workspace
    this.inputMapping = {}
  }

  /** The answers of a form can't move to a workspace without one. */
  findMissing() {
    const { from, to } = this
    const hasNoPlace = from?.workspace_form && to && !to.workspace_form
    return { from: !from && 'UI_MAKE_CHOICE', to: to ? hasNoPlace && 'UI_FEED_WITHOUT_FORM' : 'UI_MAKE_CHOICE' }
  }
  get canMove() {
    return !Object.values(this.findMissing()).some(Boolean)
  }

  get targets() {
    return this.to ? getInputs(this.to) : []
  }
  get sources() {
    if (!this.from?.workspace_form) return translated(parts)
    return getInputs(this.from).map((input) => ({ name: nameInput(input), value: Number(input.id) }))
  }

  private get typed() {
    return JSON.stringify([this.selectedIds, this.excludedIds, this.inputMapping])
  }

  /** Asks before unsent changes are thrown away. */
  async mayClose() {
    const isLeft = mayGo(this, 'move')
    if (isLeft !== undefined) return isLeft
    const isBegun = Boolean(this.selectedIds || this.excludedIds || Object.keys(this.inputMapping).length)
    return !isBegun || this.typed === this.moved || areChangesGivenUp()
  }

  private async countLeft({ id }: Workspace, texts: string[], movedIds: unknown) {
    const [selected, excluded] = texts.map((text) => new Set(toLines(text).map(Number)))
    const total = await quietly(Posts.getPostsCountByWorkspace(id)).catch(() => 0)
    if (!selected.size) return Math.max(0, total - excluded.size)
    const moved = Array.isArray(movedIds) ? movedIds.map(Number) : [...selected]
    return Math.min(total, [...selected].filter((each) => !excluded.has(each) && !moved.includes(each)).length)
  }

  async send() {
    const { from, to, inputMapping, selectedIds, excludedIds } = this
    if (!this.canMove || findStrangers(`${selectedIds}\n${excludedIds}`).length) return
    const mapping = Object.fromEntries(Object.entries(inputMapping).filter(([, source]) => source))
    await act(this, 'move', {
      send: async () => {
        await readAnew(() => confirmMove(from!, to!))
        const movedIds = await Posts.movePostsToAnotherWs(
          mapping as Record<string, number | string>,
          toIds(selectedIds),
          toIds(excludedIds),
          from!.id,
          to!.id,
        )
        const total = from!.id === to!.id ? 0 : await this.countLeft(from!, [selectedIds, excludedIds], movedIds)
        return { movedIds, left: total ? { total, name: from!.name } : null }
      },
      settle: ({ movedIds, left }) => {
        const areNamed = Array.isArray(movedIds)
        this.moved = this.typed
        Object.assign(PostMoves, { movedIds: areNamed ? movedIds : null, left })
        if (!areNamed) tell('UI_SAVED') // some servers just agree
      },
    })
  }
}

class PostMovesService {
  readonly modalName = 'admin_move_posts_form'
  workspaces: Request<Workspace[]> | null = null
  form = new Move()
  /** The posts of the last move; they stay when the dialog is closed and opened again. */
  movedIds: number[] | null = null
  /** How many of the posts that were meant have stayed. */
  left: { total: number; name: string } | null = null

  open() {
    this.form = new Move()
    this.workspaces = sendRequest(() => WorkspaceAdministration.getAllWorkspaces())
    Modal.open(this.modalName)
  }
}

export const PostMoves = reactive(new PostMovesService()) as PostMovesService
