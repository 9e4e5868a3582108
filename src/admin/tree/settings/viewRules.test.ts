/*
 * Checks how the settings of a workspace's views are filled in and kept in step with its form. The
 * cases share one workspace with six fields and vary what is stored about them, such as ids of
 * fields that are gone.
 */
import { expect, test } from 'vitest'
import type { WorkspaceFormInput, WorkspaceFormInputType } from '@/services/workspaces/records'
import { completeViews, getEnabledFilters, getTableColumns, getTitleInputs, type WorkspaceModel } from './viewRules'

/**
 * Ids count from 1 in the order of the types, and the label is the type itself. In `withForm` the
 * page is 1, the select 2 and the text 6, which the expected values below rely on.
 */
const createForm = (...types: WorkspaceFormInputType[]) => ({
  id: 1,
  workspace_form_inputs: types.map((type, index) => ({ id: index + 1, type, label: type }) as WorkspaceFormInput),
})
const withForm: WorkspaceModel = {
  id: 7,
  workspace_form: createForm('page', 'select', 'date', 'file', 'collection', 'text'),
  table_configs: [{ type: 'input:6', name: 'Objet' }],
}

test('views have what they need, and lose what names a field that is gone', () => {
  const plain = { only_owner_folder_create: true }
  expect(completeViews(plain)).toEqual({
    ...plain,
    calendar_sort_field: 'createdAt',
    calendar_end_field: null,
    calendar_title_field: 'content',
    calendar_displayed_days: [1, 2, 3, 4, 5, 6, 0],
    tile_view_default_sorting: 'recent',
  })
  // Field 3 is a date, which can be a start but not a title, so the title falls back to field 2.
  // No field has the id 99, so the end becomes null.
  const stored = { calendar_sort_field: 'custom:3', calendar_end_field: 'custom:99', calendar_title_field: 'custom:3' }
  expect(completeViews({ ...withForm, ...stored })).toMatchObject({
    calendar_sort_field: 'custom:3',
    calendar_end_field: null,
    calendar_title_field: 'custom:2',
    tile_view_inputs: [
      { id: 2, order: 0 },
      { id: 5, order: 1 },
    ],
  })
  // The first status has no `tile_order` and takes over its `order`, 3. The second keeps its own
  // 2.
  const statuses = [{ order: 3 }, { order: 1, tile_order: 2 }] as WorkspaceModel['post_status']
  expect(completeViews({ post_status: statuses }).post_status!.map(({ tile_order }) => tile_order)).toEqual([3, 2])
})

test('what is set about the fields follows the form', () => {
  // The form has no field 9. Field 6 exists but is a text, which can't be a filter, so neither may
  // stay among the tile inputs.
  const [gone, text] = [9, 6].map((id, order) => ({ id, label: 'Avant', order, inputType: 'select' as const }))
  const workspace: WorkspaceModel = {
    ...withForm,
    workspace_form: createForm('select', 'radio', 'select', 'select', 'collection', 'text'),
    tile_view_inputs: [gone, { ...gone, id: 5, order: 3, unfolded_filter: true }, { ...gone, id: 3, order: 1 }, text],
    tile_view_disabled_inputs: [gone, { ...gone, id: 4 }],
    table_configs: ['author', 'input:9', 'input:6'].map((type) => ({ type, name: 'Avant' })),
  }
  // Stored orders put 3 (order 1) before 5 (order 3); 1 and 2 are new and follow in form order,
  // and 4 is turned off. The old label 'Avant' gives way to that of the form.
  const followed = completeViews(workspace)
  expect(followed.tile_view_inputs).toEqual([
    { id: 3, label: 'select', inputType: 'select', order: 0 },
    { id: 5, label: 'collection', inputType: 'collection', order: 1, unfolded_filter: true },
    { id: 1, label: 'select', inputType: 'select', order: 2 },
    { id: 2, label: 'radio', inputType: 'radio', order: 3 },
  ])
  expect(followed.tile_view_disabled_inputs).toMatchObject([{ id: 4, label: 'select' }])
  expect(followed.table_configs!.map(({ type }) => type)).toEqual(['author', 'input:6'])
  // With no form to compare with, even the column of field 9 stays.
  expect(completeViews({ ...workspace, workspace_form: null }).table_configs).toHaveLength(3)
})

test('what is left out of the filters stays out, even if that is everything', () => {
  // One id is a string, as ids are compared by their number.
  const disabled = [{ id: '2' }, { id: 5 }] as unknown as WorkspaceModel['tile_view_disabled_inputs']
  const workspace = { ...withForm, tile_view_disabled_inputs: disabled, tile_view_inputs: [] }
  expect(getEnabledFilters({ ...withForm, tile_view_disabled_inputs: [disabled![0]] })).toMatchObject([
    { id: 5, order: 1 },
  ])
  expect(completeViews(workspace).tile_view_inputs).toEqual([])
})

test('each workspace offers its own fields', () => {
  // The first eight columns are fixed, so what follows is the form's own. The page and the file
  // can't be columns.
  const columns = getTableColumns(withForm).slice(8)
  expect(columns.map(({ type, name }) => [type, name])).toEqual([
    ['input:2', 'select'],
    ['input:3', 'date'],
    ['input:5', 'collection'],
    ['input:6', 'Objet'],
  ])
  expect(getTableColumns({ id: 8 })).toHaveLength(8)
  expect(getTitleInputs(withForm).map(({ id }) => id)).toEqual([2, 3, 6])
})
