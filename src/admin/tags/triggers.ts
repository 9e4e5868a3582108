/*
 * Configures the administration list of triggers: columns, search, an editing form and removal.
 * `loadChoices` fetches what the pickers offer, and its result reaches `fields` as the third
 * argument. The columns for tags, categories, workspaces, folders and form answers share
 * `listColumn`, which draws their texts through the helpers of ./cells and ./conditions. `blank`
 * is both the start of a new trigger and the filling for gaps in a loaded one.
 */
import WorkspacesField from '@/components/people/WorkspacesField.vue'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { field, group, picker, text, tick } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { Tags } from '@/services/posts/tags/tags'
import type { Trigger } from '@/services/posts/triggers/records'
import { toTriggerState } from '@/services/posts/triggers/comparedState'
import { Triggers } from '@/services/posts/triggers/triggers'
import { isArchived } from '@/services/workspaces/archived'
import { toTarget } from '@/services/workspaces/audience'
import { CategoryAdministration } from '@/services/workspaces/categories/administration'
import { Folders } from '@/services/workspaces/folders/folders'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { drawLines, toNames } from './cells'
import { describeCondition } from './conditions'
import FolderPicker from './FolderPicker.vue'
import FormConditions from './FormConditions.vue'

const panel = new EditPanel<Trigger>({
  name: 'add_trigger',
  load: async ({ id }) => (await Triggers.getAll()).find((trigger) => Number(trigger.id) === Number(id)),
  // The id tells an existing trigger from a new one; `blank` sets none, so a new form is added.
  save: (trigger) => (trigger.id ? Triggers.put(trigger) : Triggers.add(trigger)),
  // `blank` is declared further down, which works as long as this runs after the module has been
  // evaluated; calling it right here would throw. The trigger comes last so that its own values
  // win and the empty lists fill only missing keys.
  toForm: (trigger) => ({ ...blank(), ...trigger }),
})

/**
 * The four requests run side by side, and the names on the left follow the order of the calls. If
 * one fails, the whole promise fails and no choices are given.
 */
async function loadChoices() {
  const [tags, categories, workspaces, folders] = await Promise.all([
    Tags.getAllAdminTags(),
    CategoryAdministration.getAllCategoriesSimple(),
    WorkspaceAdministration.getAllWorkspaces(),
    Folders.getFolders(),
  ])
  // Read from the workspaces as they were loaded, before archived ones are left out: with five
  // workspaces of which two are archived, three are offered, but the forms are extracted from all
  // five.
  const forms = WorkspaceForms.extractWorkspaceFormsFromWorkspaces(workspaces)
  const offered = workspaces.filter((workspace) => !isArchived(workspace)).map(toTarget)
  return { tags, categories, folders, forms, workspaces: offered }
}

/**
 * `getLines` feeds both sides: the tags News and Sport become 'News Sport' for the selector and
 * two lines in the cell. The key needn't be a property of the trigger, as 'answers' shows.
 */
const listColumn = (key: string, name: string, getLines: (trigger: Trigger) => string[]) => ({
  key,
  name,
  selector: (trigger: Trigger) => getLines(trigger).join(' '),
  cell: (trigger: Trigger) => drawLines(getLines(trigger), t('ADMIN_TRIGGER_TARGETS_EMPTY')),
  sortable: true,
})

/**
 * A function, so that each form gets arrays of its own. `enabled` is left out, which the list
 * reads as no.
 */
const blank = (): Trigger => ({
  name: '',
  tags: [],
  categories: [],
  workspaces: [],
  folders: [],
  triggerWorkspaceInputs: [],
})

/** The rules by which posts are tagged. */
export default defineList<Trigger, Awaited<ReturnType<typeof loadChoices>>>({
  title: 'ADMIN_TRIGGERS',
  emptyText: 'ADMIN_NO_TRIGGER',
  load: () => Triggers.getAll(),
  search: ({ name }) => [name],
  searchLabel: 'ADMIN_SEARCH_TRIGGER',
  columns: () => [
    { key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true },
    {
      key: 'enabled',
      name: 'ADMIN_TRIGGER_ENABLED',
      selector: ({ enabled }) => t(enabled ? 'DIALOG_YES' : 'DIALOG_NO'),
      sortable: true,
    },
    listColumn('tags', 'ADMIN_TRIGGER_TAG', ({ tags }) => toNames(tags)),
    listColumn('categories', 'ADMIN_TRIGGER_CATEGORIES', ({ categories }) => toNames(categories)),
    listColumn('workspaces', 'ADMIN_TRIGGER_WORKSPACE', ({ workspaces }) => toNames(workspaces)),
    listColumn('folders', 'ADMIN_TRIGGER_FOLDERS', ({ folders }) => toNames(folders)),
    listColumn('answers', 'ADMIN_TRIGGER_WORKSPACE_FORM_INPUT', ({ triggerWorkspaceInputs }) =>
      (triggerWorkspaceInputs ?? []).map(describeCondition),
    ),
  ],
  edit: {
    panel,
    title: 'ADMIN_ADD_TRIGGER',
    addLabel: 'ADMIN_ADD_TRIGGER',
    isFullscreen: true,
    blank,
    reloads: true,
    load: loadChoices,
    // Name and tags are required while the four conditions aren't, so the form itself accepts a
    // trigger without conditions.
    fields: (_trigger, _list, { tags, categories, workspaces, folders, forms }) => [
      group('ADMIN_TRIGGER_CONFIGURATION', [
        text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', {
          required: 'ADMIN_TRIGGER_NO_NAME',
        }),
        picker('tags', 'ADMIN_TRIGGER_TAG', {
          required: 'ADMIN_TRIGGER_NO_TAG',
          props: { multiple: true, placeholder: t('ADMIN_TRIGGER_TAG_NAMES'), options: tags },
        }),
        tick('enabled', 'ADMIN_TRIGGER_ENABLE'),
      ]),
      group('ADMIN_TRIGGER_CONDITION_CONFIGURATION', [
        picker('categories', 'ADMIN_TRIGGER_CATEGORIES', {
          props: { multiple: true, placeholder: t('ADMIN_TRIGGER_CATEGORIES_NAMES'), options: categories },
        }),
        field('workspaces', 'ADMIN_TRIGGER_WORKSPACE', WorkspacesField, {
          props: { placeholder: 'ADMIN_TRIGGER_WORKSPACE_NAMES', options: workspaces },
        }),
        field('folders', 'ADMIN_TRIGGER_FOLDERS', FolderPicker, {
          props: { placeholder: t('ADMIN_TRIGGER_FOLDERS_NAMES'), options: folders },
        }),
        field('triggerWorkspaceInputs', 'ADMIN_TRIGGER_WORKSPACE_FORM_INPUT', FormConditions, { props: { forms } }),
      ]),
    ],
  },
  remove: {
    send: (trigger, seen) => Triggers.delete(trigger, seen),
    toState: toTriggerState,
    title: 'ADMIN_TRIGGER_DELETE',
    text: 'ADMIN_TRIGGER_DELETE_TEXT',
    button: 'TAG_DELETE_CONFIRM_YES',
    done: 'TAG_DELETE_DONE',
    failed: 'TAG_DELETE_FAIL',
  },
})
