/*
 * Fills a workspace with posts from a spreadsheet, or updates existing ones by it. Each of the two
 * kinds describes its preparation, its requests and its messages, and `createPanel` makes a form
 * of it. A save runs `prepare` first and then hands the steps to `runImport`, whose `send` can be
 * a dry run. Any outcome but 'done' makes the save fail, which keeps the form with its matches for
 * another attempt.
 */
import { runImport, type Import } from '@/components/files/fileImport/fileImport'
import { file } from '@/components/files/fields/fields'
import { joinFiles } from '@/components/files/joinDocument/joinFiles'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { day, list, select, tick, type FormField } from '@/components/ui/form/fields'
import { ask, choice, isConfirmed } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { WriteId } from '@/core/sending/writes'
import type { FileAttachment } from '@/services/files/attachment/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import type { Workspace, WorkspaceFormInput, WorkspaceFormInputType } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/** Which column answers which field. */
interface Match {
  /**
   * Only the id is kept while the form is open; `toBody` looks up the whole input. Null until
   * something is chosen.
   */
  field: { id: number | null }
  column: string | null
}
interface PostImport {
  id?: undefined
  attachment: FileAttachment | null
  /** Undefined until the first match is added. */
  fields?: Match[]
  date?: string | null
  sendNotifications?: boolean
}

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
/**
 * Runs from A to Z and on from AA to AZ, 52 columns in all.
 */
const columns = [...letters, ...letters.map((letter) => `A${letter}`)].map((value) => ({ value, name: value }))

/**
 * Fields of these types are listed but can't be chosen.
 */
const withoutColumn: WorkspaceFormInputType[] = ['title', 'page', 'separator', 'line_space', 'image']
/**
 * The value is a number, which `findInput` relies on when it compares ids. A type without a known
 * name is shown as it stands.
 */
const toOption = ({ id, type, label }: WorkspaceFormInput) => ({
  value: Number(id),
  name: type === 'image' ? t('UI_IMAGE_FIELD') : `${label} (${t(WorkspaceForms.getFieldNameByType(type) ?? type)})`,
  isDisabled: withoutColumn.includes(type),
})

const getInputs = (workspace?: Workspace) => workspace?.workspace_form?.workspace_form_inputs ?? []

/** The server wants the whole field. A dry run isn't the write: its answer says nothing of the import. */
function toBody({ fields = [], $$write, ...more }: PostImport & WriteId, workspace: Workspace, dryRun: boolean) {
  // Only the input's id is converted, as the chosen one is a number already.
  const findInput = (id: number | null) => getInputs(workspace).find((input) => Number(input.id) === id)
  return {
    ...more,
    ...(!dryRun && { $$write }),
    fields: fields.map(({ field, column }) => ({ field: findInput(field.id), column })),
  }
}

/**
 * Asks only if the date lies ahead. Without a date, or with one that isn't later than now, the
 * import goes on at once.
 */
async function isDateMeant({ date }: PostImport) {
  if (!date || !toMoment(date).isAfter(toMoment())) return true
  return isConfirmed({
    title: t('UPDATE_DATA_CONFIRM_TITLE'),
    text: t('POSTS_WILL_BE_POSTDATED'),
    button: choice('SEARCH_CONFIRM'),
    cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
  })
}

/** Some servers don't count. */
type Counts = { total_imported_posts?: number; total_updated_posts?: number } | null

interface Kind {
  modalName: string
  title: string
  help: string
  /**
   * False stops the save before `runImport` is called.
   */
  prepare: (model: PostImport) => Promise<boolean>
  steps: (model: PostImport, workspace: Workspace) => Import<Counts>
}

const createPanel = ({ modalName, prepare, steps }: Kind) => {
  const panel = new EditPanel<PostImport, unknown, Workspace>({
    name: modalName,
    // An import isn't stored anywhere it could be read from, so the model itself comes back.
    load: async (model) => model,
    // eslint-disable-next-line quorvel/fresh-at-once -- an import rests on nothing that others change
    async save(model, workspace, dialog) {
      // 'done' lets the save succeed, 'again' also asks for another file, and 'stopped' only
      // leaves the form as it is.
      const outcome = (await prepare(model)) ? await runImport(steps(model, workspace)) : 'stopped'
      if (outcome === 'done') return
      // Not awaited: the save fails at once while the file is still being chosen. The new file has
      // to go into the panel's current model, and only while the form is open.
      if (outcome === 'again' && dialog.isOpen()) replaceFile(panel.model!)
      throw { status: 0 } // the faults have been shown; the form stays open
    },
  })
  return panel
}

/** Otherwise the file stays: perhaps not the file was wrong, but a match. */
async function replaceFile(model: PostImport) {
  // Takes the first file if there are several; with none, the former one stays.
  const [corrected] = await joinFiles()
  if (corrected) model.attachment = corrected
}

/**
 * A single count of 0 is enough. `Object(null)` is an empty object, so a server that doesn't count
 * gives false and isn't mistaken for an empty import.
 */
const isEmpty = (counts: Counts) => Object.values(Object(counts)).includes(0)

const importKind: Kind = {
  modalName: 'import_custom_post_form',
  title: 'IMPORT_DATA',
  help: 'IMPORT_DATA_HELP',
  prepare: isDateMeant,
  steps: (model, workspace) => ({
    // The flag goes both into the request and into `toBody`, which leaves the id of the write out
    // of a dry run.
    send: (dryRun) =>
      WorkspaceAdministration.postWorkspaceCustomPosts(workspace, toBody(model, workspace, dryRun), dryRun),
    title: 'IMPORT_DATA_CONFIRM_TITLE',
    isEmpty,
    // Spreading null gives an empty object, so missing counts do no harm here.
    describe: (counts) => [t('IMPORT_DATA_CONFIRM_TEXT', { ...counts })],
    // Some platforms name the number in their own wording as that of an update.
    done: (counts) => ['IMPORT_DATA_POST_CONFIRM', { ...counts, total_updated_posts: counts?.total_imported_posts }],
  }),
}
const updateKind: Kind = {
  modalName: 'update_custom_post_form',
  title: 'UPDATE_DATA',
  help: 'UPDATE_DATA_HELP',
  // This form shows no date, so there is nothing to confirm.
  prepare: async () => true,
  steps: (model, workspace) => ({
    send: (dryRun) =>
      WorkspaceAdministration.postWorkspaceUpdatePosts(workspace, toBody(model, workspace, dryRun), dryRun),
    title: 'UPDATE_DATA_CONFIRM_TITLE',
    isEmpty,
    describe: (counts) => [t('UPDATE_DATA_CONFIRM_TEXT', { ...counts })],
    done: (counts) => ['UPDATE_DATA_POST_CONFIRM', { ...counts }],
  }),
}

/**
 * The order counts: the next line takes the panels by their position.
 */
export const imports = [importKind, updateKind].map((kind) => ({ ...kind, panel: createPanel(kind) }))
const [{ panel: importPanel }, { panel: updatePanel }] = imports

/**
 * The panel is fixed first, the workspace comes with each call. Every opening starts without a
 * file and without `fields`, so the form asks for a first match.
 */
const open = (panel: typeof importPanel) => (workspace: Workspace) =>
  ask(panel.edit({ attachment: null }, { about: workspace, parent: workspace.id }))
/** Makes a post of each line of a spreadsheet. */
export const importPosts = open(importPanel)
/** Changes the answers of the posts whose numbers a spreadsheet holds. */
export const updatePosts = open(updatePanel)

export const getImportFields = (panel: typeof importPanel): FormField<PostImport>[] => [
  file('attachment', 'IMPORT_DATA_FILE', { required: true }),
  list(
    'fields',
    'UI_MATCHES',
    [
      select('field.id', 'UI_FIELD', () => getInputs(panel.about).map(toOption), { required: true, isHalf: true }),
      select('column', 'UI_COLUMN', columns, { required: true, isHalf: true }),
    ],
    {
      // Whoever takes the last one out again wants none.
      required: ({ fields }) => !fields && 'UI_ADD_ONE_MATCH',
      props: {
        // A function, so that each match has its own `field` object for 'field.id' to write into.
        blank: (): Match => ({ field: { id: null }, column: null }),
        addLabel: 'UI_ADD_MATCH',
      },
    },
  ),
  day('date', 'UI_DATE_POSTS', {
    // Only new posts get a date; the form for updates hides it.
    isShown: () => panel === importPanel,
    props: { valueFormat: 'YYYY-MM-DD' },
  }),
  tick('sendNotifications', 'IMPORT_DATA_SEND_NOTIFICATIONS'),
]
