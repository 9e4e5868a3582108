/*
 * Builds the actions offered around the workspace tree: for the page, for a category and for a
 * workspace. Deleting, archiving and duplicating share `createChange`, which turns the description
 * of a change into a handler that asks, sends and loads the tree again. The finders read the full
 * tree afresh, so that what the question showed can be compared with how things are by then.
 * Editing, moving posts and copying rights are handed on to their own modules.
 */
import type { PageAction } from '@/components/shell/page/pageBar'
import { ParticipantAdministration } from '@/components/posts/workspace/participantEditor'
import { toRemovalQuestion } from '@/components/ui/list/editing'
import type { RowAction } from '@/components/ui/list/list'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { refuseAs } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act, withdraw } from '@/services/actions'
import { see } from '@/services/decisions'
import { CategoryAdministration } from '@/services/workspaces/categories/administration'
import type { Category } from '@/services/workspaces/categories/records'
import type { Workspace } from '@/services/workspaces/records'
import { toTreeState } from '@/services/workspaces/comparedState'
import type { WorkspaceData } from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { findBranch, isEmpty, toBranches, type Branch } from './branches'
import { editCategory } from './category/categoryPanel'
import { refresh } from './content'
import { PostMoves } from './moves/moves'
import { copyRights } from './participants/copiedRights'
import { editSettings } from './settings/settingsPanel'

/**
 * Holds what sets one change apart from another; the course of asking and sending is the same for
 * all and lies in `createChange`.
 */
interface Change {
  /** How it is by now. */
  find: (id: number) => Promise<Found | undefined>
  /** The question's keys begin with it: "ADMIN_TREE_DELETE_CATEGORY" and "_TITLE", "_TEXT". */
  question: string
  /**
   * `seen` is the state that `act` hands over. The deletions pass it on, archiving and duplicating
   * send the id alone.
   */
  send: (id: number, seen?: string) => Promise<unknown>
  done: string
  /** Nothing brings it back, which its name doesn't say. */
  isFinal?: boolean
}

type Losses = Record<string, number>

/**
 * Counts what a workspace holds, by the key of its label. The data is wrapped as a node because
 * `getOnlyFolder` takes a list of those. A total of "12" becomes 12, a missing one becomes NaN and
 * therefore 0.
 */
const getLosses = (data: WorkspaceData): Losses => ({
  UI_FOLDER: Tree.getOnlyFolder([{ workspace_data: data }]).length,
  UI_POST: Number(data.total_posts) || 0,
})

interface Found {
  record: Category | Workspace
  /**
   * Given for workspaces only; `findCategory` leaves it out.
   */
  losses?: Losses
}

/**
 * Searches a freshly loaded tree at every depth, and gives undefined if the category is gone. With
 * `mustBeEmpty`, a category that holds something is refused by a throw instead of being returned.
 */
async function findCategory(id: number, mustBeEmpty = false): Promise<Found | undefined> {
  const branch = findBranch(toBranches(await Tree.loadFullTree()), id)
  if (branch && mustBeEmpty && !isEmpty(branch)) throw refuseAs('UI_CATEGORY_NOT_EMPTY')
  return branch && { record: branch.category }
}

async function findWorkspace(id: number): Promise<Found | undefined> {
  const nodes = Tree.getOnlyWorkspace(await Tree.loadFullTree())
  // Both ids are made numbers, so "7" and 7 mean the same workspace.
  const data = nodes.find(({ workspace_data: { workspace } }) => Number(workspace.id) === Number(id))?.workspace_data
  return data && { record: data.workspace, losses: getLosses(data) }
}

/**
 * The outer call fixes the kind of change once, when the module loads; the inner function is the
 * handler that runs for a row's record.
 */
const createChange =
  ({ find, question: key, send, done, isFinal }: Change) =>
  async (record: Category | Workspace, losses?: Losses) => {
    // Losses enter the comparison only if the question named them. Deleting a workspace hands them
    // in, so 12 posts that have become 13 reach `toTreeState`. A handler called without losses
    // compares the record alone, although `findWorkspace` counts them anyway.
    const toState = (found: Found) => toTreeState(found.record, losses && found.losses)
    const seen = see<Found>({ record, losses }, toState, { load: () => find(record.id) })
    const texts = { title: `${key}_TITLE`, text: `${key}_TEXT`, button: 'DIALOG_YES' }
    const question = toRemovalQuestion({ ...texts, subject: record.name, losses })
    if (isFinal) question.text += ` ${t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM_TEXT')}.`
    const show = () => void refresh()
    // A refusal loads the tree again as well, since what is on screen may be out of date then.
    const ends = { settle: show, done, refused: show }
    await act(record, key, { question, seen, send: (state) => send(record.id, state), ...ends })
  }

const deleteCategory = createChange({
  // The row offers deletion only for an empty branch, but that was judged by the tree as it was
  // when the row was built. The lookup therefore asks for emptiness once more.
  find: (id) => findCategory(id, true),
  question: 'ADMIN_TREE_DELETE_CATEGORY',
  send: (id, seen) => withdraw(CategoryAdministration.deleteCategory(id, seen)),
  done: 'UI_CATEGORY_DELETED',
})
const archiveCategory = createChange({
  find: findCategory,
  question: 'ADMIN_TREE_ARCHIVE_CATEGORY',
  send: (id) => CategoryAdministration.archiveCategory(id),
  done: 'CATEGORY_HAS_BEEN_ARCHIVED',
  isFinal: true,
})
const duplicateWorkspace = createChange({
  find: findWorkspace,
  question: 'ADMIN_TREE_DUPLICATE_WORKSPACE',
  send: (id) => WorkspaceAdministration.duplicateWorkspace(id),
  done: 'ADMIN_TREE_DUPLICATE_WORKSPACE_CONFIRM',
})
const deleteWorkspace = createChange({
  find: findWorkspace,
  question: 'ADMIN_TREE_DELETE_WORKSPACE',
  send: (id, seen) => withdraw(WorkspaceAdministration.deleteWorkspace(id, seen)),
  done: 'DATAFEED_HAS_BEEN_DELETED',
})
const archiveWorkspace = createChange({
  find: findWorkspace,
  question: 'ADMIN_TREE_ARCHIVE_WORKSPACE',
  send: (id) => WorkspaceAdministration.archiveWorkspace(id),
  done: 'DATAFEED_HAS_BEEN_ARCHIVED',
  isFinal: true,
})

/**
 * Offers one button for each format. The label's key comes from the format in capitals: 'xlsx'
 * gives FORMAT_XLSX.
 */
const exportData = () =>
  Alert.showActionSheet({
    title: t('EXPORT_WORKSPACE_DATA'),
    text: t('EXPORT_WORKSPACE_DATA_FORMAT'),
    buttons: (['xlsx', 'json'] as const).map((format) => ({
      label: t(`FORMAT_${format.toUpperCase()}`),
      callback: () => void WorkspaceAdministration.downloadWorkspaceData(format),
    })),
  })

/**
 * Labels are translated and the role is read at each call, so a list kept over a change of
 * language or person no longer fits.
 */
export const getPageActions = (): PageAction[] => [
  { label: t('ADMIN_TREE_ADD_CATEGORY'), icon: 'icon-add-circle', run: () => void editCategory() },
  { label: t('ADMIN_TREE_ADD_WORKSPACE'), icon: 'icon-add-circle', isMain: true, run: () => void editSettings() },
  { label: t('ADMIN_TREE_MOVE_POSTS'), icon: 'icon-swap', run: () => PostMoves.open() },
  ...(User.isSuperAdmin() ? [{ label: t('EXPORT_WORKSPACE_DATA'), icon: 'icon-download', run: exportData }] : []),
]

/**
 * Deletion is left out entirely for a category that holds something, whereas archiving stays in
 * the list and is only disabled once `archived_at` is set.
 */
export const getCategoryActions = (branch: Branch): RowAction<Category>[] => [
  {
    icon: 'pencil-1',
    label: 'ADMIN_MENU_HELPDESK_COMMON_EDIT_BUTTON_LABEL',
    run: (category) => editCategory(category),
  },
  // Hidden workspaces count as well.
  ...(isEmpty(branch)
    ? [{ icon: 'bin', label: 'ADMIN_TREE_DELETE_CATEGORY_TITLE', isDanger: true, run: deleteCategory }]
    : []),
  {
    icon: 'archive',
    label: 'ADMIN_TREE_ARCHIVE_CATEGORY_TITLE',
    isDisabled: Boolean(branch.category.archived_at),
    run: archiveCategory,
  },
]

/**
 * Takes the data of the tree's node instead of the bare record, because the losses are counted
 * from it.
 */
export const getWorkspaceActions = (data: WorkspaceData): RowAction<Workspace>[] => [
  { icon: 'pencil-1', label: 'ADMIN_MENU_HELPDESK_COMMON_EDIT_BUTTON_LABEL', run: (record) => editSettings(record) },
  { icon: 'common-file-double-1', label: 'ADMIN_TREE_DUPLICATE_WORKSPACE_TITLE', run: duplicateWorkspace },
  { icon: 'folder-user', label: 'WORKSPACE_COPY_WORKSPACE_DIALOG_TITLE', run: copyRights },
  {
    icon: 'human-resources-search-team',
    label: 'WORKSPACE_EDIT_USERS_DIALOG_TITLE',
    run: (record) => ask(ParticipantAdministration.show(record)),
  },
  {
    icon: 'bin',
    label: 'ADMIN_TREE_DELETE_WORKSPACE_TITLE',
    isDanger: true,
    // Counted at the click from the data that the row was built with; this is what the question
    // shows and what a later lookup is compared with.
    run: (record) => deleteWorkspace(record, getLosses(data)),
  },
  {
    icon: 'archive',
    label: 'ADMIN_TREE_ARCHIVE_WORKSPACE_TITLE',
    isDisabled: Boolean(data.workspace.archived_at),
    run: archiveWorkspace,
  },
]
