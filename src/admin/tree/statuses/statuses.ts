/*
 * Runs the dialog for the statuses of a workspace: an ordered list and a form for one of them.
 * `openStatuses` creates a `StatusList` for the open workspace, and `statusPanel` loads and saves
 * single statuses through it. Stored changes pass through `take`, which sorts them and hands a
 * copy to the settings underneath. Saving and loading a status take turns with sending an order,
 * so that neither works with numbers that are about to change.
 */
import { reactive } from 'vue'
import type { OpenWorkspace } from '@/admin/tree/settings/settingsPanel'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, number, text, tick, type FormField } from '@/components/ui/form/fields'
import { ask, warning } from '@/core/alert/questions'
import { savedRecord } from '@/core/answerShapes'
import { quietly } from '@/core/http'
import { readAnew } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
import { byNumber } from '@/core/translations/plural'
import { t } from '@/core/translations/translate'
import { dropDecided } from '@/presentation/decided'
import { act, withdraw } from '@/services/actions'
import { choose, inTurn } from '@/services/choices'
import { copyRecord } from '@/services/copyRecord'
import { seeIn } from '@/services/listedRecords'
import { Posts } from '@/services/posts/posts'
import { PostStatus } from '@/services/posts/postStatus/postStatus'
import { statusShape, type WorkspacePostStatus } from '@/services/posts/postStatus/records'
import { repeatMoves } from '@/services/repeatMoves'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

type StatusModel = Partial<WorkspacePostStatus>

/** In the order of their numbers; those without one come last. */
const sort = (statuses: WorkspacePostStatus[]) =>
  [...statuses].sort((one, other) => (one.order ?? Infinity) - (other.order ?? Infinity) || 0)

/**
 * The empty `action_label` is needed: `getStatusFields` requires the field only if it isn't null,
 * so leaving it out here would make it optional for new statuses.
 */
const createBlank = (): StatusModel => ({ action_label: '', label: '', default: false })

/** The steps that posts go through in a workspace. */
class StatusList {
  statuses: WorkspacePostStatus[] = []
  private readonly id: number

  constructor(private readonly workspace: OpenWorkspace) {
    // The workspace must already be stored, as `getTools` ensures by offering no dialogs without
    // an id.
    this.id = workspace.record.id!
  }

  async read() {
    return (await WorkspaceAdministration.getWorkspace(this.id)).post_status ?? []
  }
  private async load() {
    this.take(await this.read())
  }
  /** Others may have changed them since the page was loaded. */
  async start() {
    await this.load()
    // One status without a number is enough to number them all. It isn't awaited, so the form
    // opens while the order is being sent.
    if (this.statuses.some(({ order }) => order == null)) this.storeOrder(this.statuses)
    return createBlank()
  }

  private take(statuses: WorkspacePostStatus[]) {
    // `sort` returns a new array, which is how `storeOrder` notices that something else was taken
    // meanwhile.
    this.statuses = sort(statuses)
    // The settings get a copy, so that editing statuses there doesn't change this list.
    this.workspace.takeStored({ post_status: copyRecord(this.statuses) })
  }

  /** Both wait for an order that is on its way: a status would return to its former place. */
  readSettled() {
    return inTurn(this, () => this.read())
  }
  /**
   * `store` runs only when its turn comes, so it counts from the numbers that the order before it
   * has left.
   */
  save(status: StatusModel) {
    return inTurn(this, () => this.store(status))
  }
  private async store({ id, ...status }: StatusModel) {
    // A new status goes last: after orders 1 and 2 it gets 3, and in an empty list 1. A status
    // that brings its own order keeps it, because its fields are spread after this default.
    const orders = this.statuses.map(({ order }) => order)
    const sent = {
      order: Math.max(0, ...orders) + 1,
      ...status,
      ...(id && { id }),
      withCount: status.with_count,
      workspace: { id: this.id },
    }
    const saved = await savedRecord(PostStatus.postPostStatus(sent), sent, statusShape)
    // The former version is filtered out first, or a changed status would be listed twice. Its
    // place in the array doesn't matter, as `take` sorts. Without an id in the answer, the list is
    // read from the server instead.
    if (saved.id) this.take([...this.statuses.filter((each) => each.id !== saved.id), saved])
    else await this.load()
    return saved
  }

  /**
   * Once the removal is settled, the status leaves the list without another read. If the form was
   * showing it, the form is emptied, so that it no longer holds the id of a deleted status.
   */
  async remove(status: WorkspacePostStatus) {
    const seen = seeIn(status, () => this.read())
    // The count only serves the question. If it fails it becomes 0, and the sentence about posts
    // that lose their status is left out.
    const count = await quietly(Posts.getPostsCountByWorkspace(this.id, status.id)).catch(() => 0)
    const loss = count && t(byNumber(count, 'UI_POST_LOSES_STATUS', 'UI_POSTS_LOSE_STATUS'), { count })
    await act(status, 'removal', {
      question: {
        title: t('POST_STATUS_DELETE_CONFIRM_TITLE'),
        subject: status.label,
        text: [t('POST_STATUS_DELETE_CONFIRM_TEXT'), loss].filter(Boolean).join(' '),
        button: warning('DIALOG_YES'),
      },
      seen,
      send: (state) => withdraw(PostStatus.removePostStatus(status, state)),
      settle: () => {
        dropDecided(status, () => this.take(this.statuses.filter(({ id }) => id !== status.id)))
        if (statusPanel.model?.id === status.id) statusPanel.turnTo(createBlank())
      },
      done: 'POST_STATUS_DELETE_DONE',
      // After a refusal the list may be outdated, so it is read again.
      refused: () => this.load(),
    })
  }

  move(sorted: WorkspacePostStatus[]) {
    return this.storeOrder(sorted, 'POST_STATUSES_ORDER_UPDATED')
  }

  /** Numbers them anew. What colleagues have moved or added since the list was read stays where they have put it. */
  private async sendOrder(before: WorkspacePostStatus[], after: WorkspacePostStatus[]) {
    // A map keeps the order of insertion, so its keys give the present order on the server as well
    // as a lookup.
    const now = new Map(sort(await this.read()).map((status) => [status.id, status]))
    const [known, wanted] = [before, after].map((statuses) => statuses.map(({ id }) => id))
    // With 1, 2, 3 known, 2, 1, 3 wanted and 3, 4, 1, 2 on the server, this gives 2, 3, 4, 1.
    // Statuses deleted since are dropped, because there is nothing left to number.
    const ids = repeatMoves(known, wanted, [...now.keys()]).filter((id) => now.has(id))
    // The contents come from what was just read, not from this list, so a label that a colleague
    // has changed isn't sent back in its old form.
    const post_status = ids.map((id, index) => ({ ...now.get(id)!, order: index + 1 }))
    // This is the stored record, so nothing that is merely typed in the settings goes along with
    // the order.
    const { record } = this.workspace
    await sendFresh(() =>
      WorkspaceAdministration.putWorkspacePostStatusesOrder({ ...(record as Workspace), post_status }),
    )
    return post_status
  }

  /**
   * The new order is shown at once, through `show` without `isStored`, and then only this list
   * changes. The settings underneath learn of it through `take` when it is stored. The numbers run
   * from 1 without gaps, so `sorted` must hold the whole list.
   */
  private storeOrder(sorted: WorkspacePostStatus[], done?: string) {
    // What is stored may be more than what was chosen, which would then count as not done yet.
    let joined: WorkspacePostStatus[] | undefined
    // The array that this order displayed last. If `statuses` is a different one by the time the
    // order is stored, another action has replaced it.
    let shown: WorkspacePostStatus[]
    const show = (statuses: WorkspacePostStatus[], isStored?: boolean) => {
      // Prefers the list that was really sent, which may include a colleague's additions. It also
      // serves as the fallback if reading the list anew fails.
      const take = () => this.take(joined ?? statuses)
      if (!isStored) this.statuses = statuses
      // Something else has been saved or deleted meanwhile: the order that was sent may not know it.
      else if (this.statuses !== shown) void quietly(this.load()).catch(take)
      else take()
      // Read back from `this` instead of using the argument: the list is reactive, so the property
      // returns a proxy, which would never be equal to the plain array.
      shown = this.statuses
    }
    return choose(this, 'order', {
      from: this.statuses,
      to: sorted.map((status, index) => ({ ...status, order: index + 1 })),
      // Reduces a list to ids and numbers, so labels and colours play no part.
      by: (statuses) => statuses.map(({ id, order }) => [id, order]),
      show,
      // The arguments change places here: `sendOrder` wants the former list first.
      send: (to, from) => readAnew(() => this.sendOrder(from, to)),
      settle: (stored) => void (joined = stored),
      within: this,
      done,
      duration: 2500,
    })
  }
}

export const statusPanel = new EditPanel<StatusModel, WorkspacePostStatus, StatusList>({
  name: 'admin_workspace_post_status',
  // Undefined if the status has been deleted in the meantime.
  load: async ({ id }, list) => (await list.readSettled()).find((status) => status.id === id),
  save: (status, list) => list.save(status),
  next: createBlank,
  done: ({ id }) => (id ? 'UI_STATUS_CHANGED' : 'UI_STATUS_ADDED'),
})

export function openStatuses(workspace: OpenWorkspace) {
  // Everything below must use this reactive object and not the bare list, or changes to `statuses`
  // would go unnoticed by the view. `start` is called on it for the same reason.
  const about = reactive(new StatusList(workspace)) as StatusList
  return ask(statusPanel.edit(() => about.start(), { about, parent: workspace.record.id }))
}

/** There is one status for new posts. */
const mayBeDefault = ({ id }: StatusModel) =>
  (statusPanel.about?.statuses ?? []).every((status) => !status.default || status.id === id)

/**
 * The tick for the default disappears while another status has it, so that one has to give it up
 * first. The status that is the default still shows it.
 */
export const getStatusFields = (): FormField<StatusModel>[] => [
  text('action_label', 'WORKSPACE_POST_STATUS_ACTION_NAME', {
    isHalf: true,
    // One that was stored without it may go on so.
    required: ({ action_label }) => action_label != null,
  }),
  text('label', 'WORKSPACE_POST_STATUS_NAME', { required: true, isHalf: true }),
  color('color', 'WORKSPACE_POST_STATUS_COLOR', { required: true, props: { palette: PostStatus.colors } }),
  tick('default', 'WORKSPACE_POST_STATUS_DEFAULT', { isShown: mayBeDefault }),
  tick('with_count', 'WORKSPACE_POST_STATUS_WITH_COUNT'),
  tick('final', 'FINAL_STATUS'),
  tick('has_points', 'WORKSPACE_POST_STATUS_HAS_POINTS'),
  number('points', 'WORKSPACE_POST_STATUS_POINTS', {
    // The number of points is only asked for once `has_points` is ticked.
    isShown: ({ has_points }) => Boolean(has_points),
    props: { min: 0 },
  }),
]
