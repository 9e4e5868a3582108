/*
 * Builds the admin list of levels with their numbers of users and rules. Filters and search are
 * sent to the service, which does the narrowing, so a change of them needs a new load. Levels can
 * be added through the panel and deleted in bulk through `deleteLevels`, but the form isn't
 * offered for an existing row.
 */
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { number, text } from '@/components/ui/form/fields'
import type { List } from '@/components/ui/list/list'
import { toMoment } from '@/presentation/dates'
import { Levels } from '@/services/people/organisation/levels'
import type { LevelStatsRow } from '@/services/people/organisation/records'
import { deleteLevels } from './deleteLevels'
import DeleteLevels from './DeleteLevels.vue'

const panel = new EditPanel<Partial<LevelStatsRow>>({
  name: 'add_level',
  load: async () => undefined, // levels are added and deleted, never changed
  // Can post without looking at an id, as no existing level gets into this form.
  save: (level) => Levels.postLevel(level as LevelStatsRow),
  done: 'ADMIN_LEVEL_ADDED',
  failed: 'POST_REPORT_FAIL',
})

/** Every value of every dimension, with who has it and what it gives. */
export default defineList<Partial<LevelStatsRow>>({
  title: 'ADMIN_LEVELS',
  // The filters arrive as texts, so they are compared with "true"; a mere truth test would take
  // "false" for yes. An empty search is sent as null.
  load: ({ noEmployees, noRules, search }) =>
    Levels.getAdminLevelStats(noEmployees === 'true', noRules === 'true', search || null),
  isNarrowedByServer: true,
  searchLabel: 'ADMIN_SEARCH_LEVELS',
  filters: () => [
    { name: 'noEmployees', label: 'ADMIN_LEVELS_NO_EMPLOYEES' },
    { name: 'noRules', label: 'ADMIN_LEVELS_NO_RULES' },
  ],
  columns: () => [
    { key: 'id', name: 'UI_LEVEL_ID', selector: ({ id }) => id, sortable: true, center: true },
    { key: 'name', name: 'UI_LEVEL_NAME', selector: ({ name }) => name, sortable: true, isTitle: true },
    { key: 'index', name: 'UI_INDEX', selector: ({ index }) => index, sortable: true },
    { key: 'dimension', name: 'UI_INDEX_NAME', selector: ({ levelConfigName }) => levelConfigName, sortable: true },
    {
      key: 'users',
      name: 'UI_NUMBER_USERS',
      // Turns "12" into 12 and a missing count into 0, so that 9 sorts before 12, which it
      // wouldn't as text.
      selector: ({ usersCount }) => Number(usersCount) || 0,
      sortable: true,
      isNumber: true,
    },
    {
      key: 'rules',
      name: 'UI_NUMBER_RULES',
      selector: ({ rulesCount }) => Number(rulesCount) || 0,
      sortable: true,
      isNumber: true,
    },
    {
      key: 'created',
      name: 'UI_DATE_ADDED',
      // Sorting needs the raw date, and the cell shows the formatted one. As day-first text,
      // 02/01/2024 would come before 03/12/2023.
      selector: ({ createdAt }) => createdAt,
      cell: ({ createdAt }) => (createdAt ? toMoment(createdAt).format('DD/MM/YYYY') : ''),
      sortable: true,
      center: true,
    },
  ],
  edit: {
    panel,
    title: 'ADMIN_LEVEL_ADD_LEVEL',
    addLabel: 'ADMIN_LEVEL_ADD_LEVEL',
    saveLabel: 'POST_JOIN_DOC_VALIDATE',
    closeLabel: 'POST_DIALOG_CLOSE',
    // Leaves the panel to adding: its `load` finds nothing for an existing level.
    isOffered: () => false,
    blank: () => ({ name: '', index: undefined }),
    fields: () => [
      text('name', 'LEVEL_NAME', { required: true }),
      number('index', 'LEVEL_INDEX', { required: true, props: { min: 0 } }),
    ],
    reloads: true,
  },
  bulkActions: (list) => [
    { icon: 'bin', label: 'ADMIN_DELETE_LEVELS', isDanger: true, run: () => deleteLevels(list as List<LevelStatsRow>) },
  ],
  parts: { below: DeleteLevels },
  emptyText: 'ADMIN_LEVELS_NO_LEVELS',
})
