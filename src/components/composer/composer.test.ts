/*
 * Runs the composer's way through category, workspace, slot and form against a small made-up tree
 * and canned answers. Each test puts its tree in place with `offer`, opens with `Composer.show`,
 * and most then read the step and workspace reached. The composer is one object shared by the
 * tests, so what it holds is emptied before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clearCaches } from '@/core/cache'
import { setUpPlatform } from '@/core/config/setup'
import { Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import type { SlotForm } from '@/services/composer/records'
import type { Post } from '@/services/posts/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { Composer } from './composer'
import { createEditor } from './editor/editor'

const field = { id: 1, order: 1, type: 'text', label: 'Objet', default: 'Panne' }
const workspace = (id: number, more: object = {}) => ({
  workspace_data: { workspace: { id, name: `w${id}`, category: { id: 1, name: 'c1' }, workspace_form: null, ...more } },
  is_writable: true,
})
const category = (id: number, ...workspaces: object[]) => ({ category: { id, name: `c${id}` }, workspaces })

const withForm = workspace(2, { workspace_form: { id: 1, workspace_form_inputs: [field] } })
const withTracks = workspace(3, { tracks: [{ id: 7, tag: { id: 1 } }] })
/**
 * Undefined, unlike the null of the others, means that the form isn't known yet: `prepareForm`
 * then waits for the infos of workspace 4 before it is ready.
 */
const partial = workspace(4, { workspace_form: undefined })
/**
 * Nine is one more than the eight that count as few, so `goBack` moves a single step instead of
 * jumping to the start.
 */
const many = Array.from({ length: 9 }, (_, index) => workspace(20 + index))
const few = { cat_1: category(1, workspace(1), withForm, withTracks, partial) }

beforeEach(() => {
  setUpPlatform()
  clearCaches()
  // The full reset also drops the writable workspaces. If they stayed, `beforeShow` would find
  // them and never ask for the tree of the next test.
  Composer.reset(true)
  Route.params = {}
  answerRequests({
    'GET /workspaces/4/infos': () => ({ id: 4, workspace_form: { id: 1, workspace_form_inputs: [{ ...field }] } }),
    'GET /slots': { slots: [{ id: 5, status: 'waiting_for_post' }] },
    ...Object.fromEntries(
      [1, 2, 3, 4].map((id) => [`GET /workspaces/${id}/folders`, { workspace: { id }, folders: [] }]),
    ),
  })
})
const offer = (tree: object) => vi.spyOn(Tree, 'getTree').mockReturnValue(tree as never)
const getStep = () => [Composer.getCurrentStep().slug, Composer.workspace?.id]

const slot = (...ids: number[]) => ({ id: 5, track: { id: 7, workspaces: ids.map((id) => ({ id })) } })
// Steps are passed over where only one choice is left. Category 1 holds four workspaces, so it
// stops at their choice, while a slot for workspace 2 alone goes on to the form. Workspace 3 has a
// track, which brings the slot step back in: category and workspace each advance by one, to index
// 2. Workspace 1 is found although the page names category 8, because the search covers all
// categories.
test.each([
  ['nothing', {}, {}, ['category', undefined]],
  ['the page', {}, { category: '1', workspace: '2' }, ['form', 2]],
  ['the page of a workspace that has moved', {}, { category: '8', workspace: '1' }, ['form', 1]],
  ['a workspace', { workspace: { value: 2, category: { id: 1 } } }, {}, ['form', 2]],
  ['a workspace with slots', { workspace: { value: 3, category: { id: 1 } } }, {}, ['slot', 3]],
  ['a category', { category: { value: 1 } }, {}, ['workspace', undefined]],
  ['a place where one may not write', { category: { value: 8 } }, {}, ['category', undefined]],
  ['a slot', { slot: slot(2) }, {}, ['form', 2]],
  ['a slot for several', { slot: slot(1, 2) }, {}, ['workspace', undefined]],
])('begins with %s', async (_, preset, params, expected) => {
  offer(few)
  Route.params = params
  await Composer.show(preset)
  expect(getStep()).toEqual(expected)
})

test('a post is changed as a copy, its answers over the presets of its form', async () => {
  offer(few)
  const post = {
    id: 9,
    workspace: { ...partial.workspace_data.workspace },
    workspace_form_input_values: [{ order: 1, workspace_form_input: field, text: 'Fuite' }],
  } as unknown as Post
  await Composer.show({ post })
  // `show` doesn't wait for `prepareForm`, which still has to fetch the form and lay the answer
  // "Fuite" over the default "Panne".
  await vi.waitFor(() => expect(Composer.formState).toBe('ready'))
  const { workspace_form } = Composer.workspace!
  expect(workspace_form!.workspace_form_inputs[0].value).toBe('Fuite')
  Composer.form.content = 'Autre'
  // Both the typed content and the fetched form went into copies, so the post itself still has
  // neither.
  expect([post.content, post.workspace.workspace_form]).toEqual([undefined, undefined])
})

test('a post prepared for a workspace has no way back to another', async () => {
  offer({ cat_1: category(1, ...many) })
  const { workspace } = many[0].workspace_data
  await Composer.show({ post: { attach_campaign: true, workspace, campaign: { id: 4 } } })
  // The form is the only enabled step, hence index 0, and `goBack` returns at once there.
  expect([...getStep(), Composer.currentStepIndex]).toEqual(['form', 20, 0])
})

test('what a copied post says stays on the way back, and late openings give way', async () => {
  offer({ cat_1: category(1, ...many), cat_2: category(2, workspace(1)) })
  // Left unawaited, so that the second opening starts while this one is pending. It is awaited
  // afterwards, when a late effect on the form would show.
  const older = Composer.show({ category: { value: 1 } })
  await Composer.show({ fromPost: { id: 3, content: 'Salut', security_level: 3 } })
  await older
  expect(Composer.form).toMatchObject({ content: 'Salut', attachments: [], security_level: 3 })
  expect(Composer.form.id).toBeUndefined()
  Composer.setCategory(Composer.writableWorkspacesByCategories[1])
  Composer.setWorkspace(Composer.category!.workspaces[0].workspace)
  expect(getStep()).toEqual(['form', 1])
  Composer.goBack()
  // The form is filled again from a copy of `start`, which is why "Salut" survives although the
  // workspace is cleared.
  expect([...getStep(), Composer.form.content]).toEqual(['workspace', undefined, 'Salut'])
  Composer.goBack()
  expect(getStep()).toEqual(['category', undefined])
})

test('what is written goes on in another workspace, without the slot, dates and readers of the first', async () => {
  offer(few)
  await Composer.show({ workspace: { value: 3, category: { id: 1 } } })
  // The slot's start has to reach the form as a postponed publication, otherwise the later check
  // for a missing `postdated_at` would prove nothing.
  Composer.setSlot({ id: 5, startsAt: '2030-01-01 08:00:00', endsAt: '2030-01-01 09:00:00' } as SlotForm)
  createEditor(Composer)
  expect(Composer.form.postdated_option).toBe(true)
  const choices = { outdated_option: true, outdated_at: '2030-02-01 08:00:00', security_level: 3 }
  const event = { title: 'Visite de la serre', organizer: '', dateStart: '2030-02-01 08:00:00' }
  Object.assign(Composer.form, { content: 'Salut', ...choices, event, targetUsers: [{ id: 7 }] })
  // With four workspaces this jumps to the first step, takes the slot out of the form and leaves
  // category, workspace and form as the steps. The next call then lands on the last of these
  // three, index 2.
  Composer.goBack()
  Composer.setCategoryAndWorkspace(Composer.writableWorkspaces[0].workspace_data.workspace)
  // The second editor adapts the shared form to workspace 1: the text stays, and `lost` names what
  // was dropped so that the writer can be told.
  const { lost, hasEvent } = createEditor(Composer)
  expect([lost.length, hasEvent]).toEqual([4, false]) // told of
  expect(lost.map(({ value }) => value)).toContain('Visite de la serre')
  expect(getStep()).toEqual(['form', 1])
  expect(Composer.form).toMatchObject({ content: 'Salut', outdated_option: false, security_level: 0, targetUsers: [] })
  expect([Composer.form.slot, Composer.form.postdated_at]).toEqual([undefined, undefined])
})

test('a form whose posts need a folder waits for the folders', async () => {
  offer({ cat_1: category(1, workspace(8, { post_must_be_in_folder: true })) })
  await Composer.show({ workspace: { value: 8, category: { id: 1 } } })
  // No answer is set up for the folders of workspace 8, so `loadFolders` returns false. That
  // matters only because of `post_must_be_in_folder`; without it the form would be ready.
  await vi.waitFor(() => expect(Composer.formState).toBe('failed'))
})
