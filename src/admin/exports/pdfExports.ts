/*
 * Describes the back office list of PDF exports: from which data feeds posts are taken, in which
 * one the PDF appears and under whose name. Loading the list also fills the shared `workspaces`,
 * on which the names in the rows, the choices in the form and toForm all rely. So loadAll has to
 * finish before any of them is used, and the panel runs it again whenever it loads an export.
 */
import { h } from 'vue'
import WorkspacesField from '@/components/people/WorkspacesField.vue'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { choices, field, picker } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { onPersonChange } from '@/core/user/person'
import type { UserRef } from '@/core/user/records'
import { act, withdraw } from '@/services/actions'
import { seeIn } from '@/services/listedRecords'
import { ExportPDF, type PdfExportConfig } from '@/services/posts/exportPDF'
import { toExportState } from '@/services/posts/exportState'
import { findChosen, loadWorkspaces } from '@/services/workspaces/audience'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'

/** The data feeds that can be chosen, and all that have been. */
let workspaces: Workspace[] = []
// The feeds were loaded for one person, so the next one must not find them here.
onPersonChange(() => (workspaces = []))

/**
 * The chosen feeds of all exports are handed to loadWorkspaces, so that one can still be named
 * even if it isn't otherwise among the choices.
 */
async function loadAll() {
  const configs = await ExportPDF.getAll()
  workspaces = await loadWorkspaces(configs.flatMap((config) => config.workspaces_target))
  return configs
}

/**
 * Swaps the stored references for the loaded feeds that the fields offer as options. A target that
 * isn't among them stays as stored, so opening and saving an export doesn't lose it.
 */
const toForm = (config: PdfExportConfig): PdfExportConfig => ({
  ...config,
  workspaces_target: findChosen(config.workspaces_target, workspaces),
  workspace: workspaces.find(({ id }) => id === config.workspace?.id) ?? config.workspace,
})
/**
 * A full name wins; otherwise the first and last names are joined, and trim removes the gap when
 * one is missing. No user at all gives an empty text.
 */
const nameOf = (user?: UserRef | null) => user?.name ?? `${user?.first_name ?? ''} ${user?.last_name ?? ''}`.trim()
const namesOf = ({ workspaces_target }: PdfExportConfig) =>
  findChosen(workspaces_target, workspaces)
    .map(({ name }) => name)
    .join(', ')

const panel = new EditPanel<PdfExportConfig>({
  name: 'add_export-pdf',
  // With the data feeds that there are by now: a colleague may have chosen a new one.
  load: async (config) => (await Promise.all([ExportPDF.get(config), loadAll()]))[0],
  toForm,
  save: (config) => ExportPDF.post(config),
})
/**
 * Called anew for each form, so that the names are in the current language.
 */
const types = () => [
  { value: 'krelto', name: t('EXPORT_PDF_TYPE_VARDO') },
  { value: 'instructions', name: t('EXPORT_PDF_TYPE_INSTRUCTION') },
]

/**
 * The options are the array that `workspaces` holds at this moment. loadAll replaces that array
 * instead of filling it, so fields built before a load keep offering the old feeds.
 */
export const getFields = ({ user }: PdfExportConfig) => [
  choices('type', 'EXPORT_PDF_TYPE', types()),
  field('workspaces_target', 'UI_SOURCES', WorkspacesField, {
    required: true,
    props: { options: workspaces, placeholder: 'QV_CREATE_CAMPAIGN_CHOOSE_WORKSPACE' },
  }),
  picker('workspace', 'EXPORT_PDF_DATAFEED', { required: true, props: { options: workspaces } }),
  picker('user', 'UI_USER_EXPORT', {
    required: true,
    hint: user ? `${t('UI_CURRENT_USER')} ${nameOf(user)}` : undefined,
    props: {
      placeholder: t('UI_USER_WHO_PUBLISH_POST'),
      // People are searched on the server as someone types, unlike the feeds, which are loaded
      // beforehand.
      search: (typed: string) => Workspaces.findUsersByCriteria(typed),
      textOf: nameOf,
    },
  }),
]

/** Posts of some data feeds that the server gathers in a PDF and publishes in another. */
export default defineList<PdfExportConfig>({
  title: 'EXPORTS_PDF',
  load: loadAll,
  columns: () => [
    {
      name: 'UI_CONFIGURATION_EXPORT',
      // The target feed is an element of its own to stand out in bold, so the cell can't be one
      // plain text.
      cell: (config) =>
        h('span', [
          `${t('UI_POSTS')} ${namesOf(config)} ${t('UI_PUBLISHED')} `,
          h('b', config.workspace?.name),
          ` ${t('UI_BY')} ${nameOf(config.user)}`,
        ]),
      selector: ({ workspace }) => workspace?.name,
      style: { fontWeight: 400 },
    },
  ],
  edit: {
    panel,
    title: 'UI_CONFIGURE_NEW_PDF_EXPORT',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'ADD_EXPORT_PDF',
    // The type is left out, as it is the one field that isn't required.
    blank: () => ({ workspaces_target: [], workspace: null, user: null }),
    reloads: true,
    fields: getFields,
  },
  // Asks nothing before: a deleted export is quickly set up again.
  rowActions: (config, list) => [
    {
      icon: 'bin',
      label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL',
      isDanger: true,
      // Once settled, the row is simply dropped from the list. A refusal loads the list again,
      // since the export may no longer be as it was shown.
      run: () =>
        act(config, 'removal', {
          seen: seeIn(config, () => ExportPDF.getAll(), toExportState),
          send: (seen) => withdraw(ExportPDF.delete(config, seen)),
          settle: () => list.drop(config),
          refused: () => list.load(),
        }),
    },
  ],
})
