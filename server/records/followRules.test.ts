/*
 * These tests drive one running server over HTTP, as an administrator and as an employee, and
 * check the effects in its records, notices and mails. They cover whom follow rules notify, what
 * happens to rules and triggers when the values of a field change, and a rule whose status is
 * deleted. The tests share the server and its data, so they compare with counts taken beforehand
 * or look at the records added last.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from '../testing'
import { getFollowRules } from './followRules'
import { allAnswers } from './postAnswers'
import { triggersOf } from './triggers'

let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

it('tells whom a rule names of the posts that match it, by their answers or by their status', async () => {
  const { workspaces, posts, people, notices, mails } = started.server
  const admin = await started.visitor('admin@demo.test')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const employee = people.byName('employee@demo.test')!
  const inputs = workspaces.form(works.formId)!.workspace_form_inputs
  const nature = inputs.find(({ label }) => label === 'Nature')!
  const status = workspaces.statusesOf(works.id)[1]
  // The addresses stand one per line. findFollowers passes over an address for which byName finds
  // nobody, so the other one is still served.
  const rule = { workspace: { id: works.id }, users: 'employee@demo.test\r\ninconnu@demo.test' }
  const path = '/workspaces/queries/subscriptions.json'
  await admin.post(path, { ...rule, push_type: '1', query: [{ field: nature, value: 'Toiture' }] })
  await admin.post(path, { ...rule, push_type: '0', query: [], post_statuses: [status] })
  // With neither an answer nor a status, matches() would accept each post of the workspace.
  expect((await admin.post(path, { ...rule, query: [] })).status).toBe(400)

  // The first figure counts notices by the start of their title, the second counts all mails to
  // the employee, whatever they are about.
  const count = () => [
    notices.of(employee.id).filter(({ title }) => title.startsWith('Une actualité que vous suivez')).length,
    mails.all.filter(({ to }) => to === employee.email).length,
  ]
  const before = count()
  const answers: Record<string, string> = { Objet: 'Fuite', Magasin: 'Nantes', Nature: 'Toiture' }
  const write = async (value: string) => {
    // The value goes into the field compared by identity, the others are filled by label, and a
    // field without a prepared answer gets null.
    const workspace_form_inputs = inputs.map((input) => ({
      ...input,
      value: input === nature ? value : (answers[input.label] ?? null),
    }))
    const written = await admin.post('/posts/custom', {
      workspace_id: works.id,
      workspace_form: { workspace_form_inputs },
    })
    expect(written.status).toBe(200)
  }
  await write('Plomberie')
  await write('Toiture')
  // Of the two posts, only "Toiture" meets the first rule, which has push_type "1" and so adds a
  // notice but no mail. The second rule waits for a status.
  expect(count()).toEqual([before[0] + 1, before[1]])

  // Whoever follows all posts hears of each once.
  const follower = await started.visitor('employee@demo.test')
  await follower.post(`/workspaces/${works.id}/users/${employee.id}/subscriptions`)
  const known = notices.of(employee.id).length
  await write('Toiture')
  expect(notices.of(employee.id)).toHaveLength(known + 1)

  const post = posts.all.filter(({ workspaceId }) => workspaceId === works.id).at(-1)!
  const move = () => admin.put(`/posts/${post.id}/status`, { status_id: status.id })
  workspaces.all.update(works.id, { mute_status: true })
  await move()
  expect(count()[1]).toBe(before[1])
  workspaces.all.update(works.id, { mute_status: false })
  await follower.post('/posts/comments', { post_id: post.id, content: 'Vu' })
  // Counted after the comment, so that whatever the comment itself causes stays out of the
  // comparison.
  const told = notices.of(employee.id).length
  await move()
  await admin.post('/comments/posts/statuses', { post_id: post.id, post_status_id: status.id })
  // The status was sent twice since the muting ended, once for the post and once through a
  // comment. Together they bring one mail.
  expect(count()[1]).toBe(before[1] + 1)
  expect(notices.of(employee.id)).toHaveLength(told + 1)
})

it('follows a value that gets another name, leaves one that is deleted, and refuses both to new rules', async () => {
  const { workspaces, store, posts } = started.server
  const admin = await started.visitor('admin@demo.test')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const form = workspaces.form(works.formId)!
  const field = form.workspace_form_inputs.find(({ label }) => label === 'Nature')!
  const tags = [{ id: posts.tags.find(({ admin }) => Boolean(admin))!.id }]
  const trigger = (value: string) => ({
    name: value,
    tags,
    triggerWorkspaceInputs: [{ workspaceFormInput: { id: field.id }, workspaceFormInputValue: value }],
  })
  const rule = (value: string) => ({
    workspace: { id: works.id },
    users: '',
    push_type: '1',
    query: [{ field, value }],
  })
  const path = '/workspaces/queries/subscriptions.json'
  const [first, second, third, ...others] = field.values
  const waiting = [first, second, third]
  // Rules from the earlier test are still in the store. Those after this position are the three
  // made here.
  const count = getFollowRules(store).size
  for (const value of waiting) {
    await admin.post(path, rule(value))
    await admin.post('/triggers', trigger(value))
  }
  const isChosen = (value: string) =>
    posts.all.find((post) => allAnswers(post).some(({ inputId, text }) => inputId === field.id && text === value))
  const post = isChosen(third)!
  const save = async (values: string[], renamed: [from: string, to: string][] = []) => {
    const workspace_form_inputs = form.workspace_form_inputs.map((one) => (one === field ? { ...one, values } : one))
    const renamedValues = renamed.map(([from, to]) => ({ inputId: field.id, from, to }))
    const workspaceForm = { ...form, workspace_form_inputs }
    await admin.post('/workspaces/forms', { workspaceForm, workspaces: [works], renamedValues })
    // The last three triggers belong to the three values, in the order of `waiting`. They must
    // change in step with the rules, or the comparison fails.
    const stored = triggersOf(started.server).all().slice(-3)
    expect(stored.map(({ answers }) => answers[0].value)).toEqual(
      getFollowRules(store)
        .all()
        .slice(count)
        .map(({ query }) => query[0].value),
    )
    return stored.map(({ answers }) => answers[0].value)
  }

  // Nothing is told of these: one deleted and another added, all in another order.
  expect(await save([second, third, ...others, 'Tout nouveau'])).toEqual(waiting)
  expect(await save([third, 'Tout nouveau', ...others, second])).toEqual(waiting)
  // A value that is still there keeps its name, and one that wasn't there has nobody waiting.
  const told: [string, string][] = [
    [third, 'Toit'],
    [second, 'Tout nouveau'],
    [first, 'Toit'],
  ]
  // Only the first pair counts: `third` has left the list and "Toit" is new. `second` is still in
  // the list, and `first` was already gone before this save.
  expect(await save(['Toit', 'Tout nouveau', ...others, second], told)).toEqual([first, second, 'Toit'])
  // The answers already given take the new name too, so the same post is found under it.
  expect(isChosen('Toit')).toBe(post)

  const refusal = { status: 409, body: { error: 'UI_VALUE_GONE' } }
  // The old rule for `first` still exists, but neither value is in the list any more, so nothing
  // new can wait for it.
  for (const value of [first, third]) {
    expect(await admin.post('/triggers', trigger(value))).toMatchObject(refusal)
    expect(await admin.post(path, rule(value))).toMatchObject(refusal)
  }
})

it('keeps a rule for a deleted status from becoming one for all posts when it is saved again', async () => {
  const { workspaces, store } = started.server
  const admin = await started.visitor('admin@demo.test')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const status = workspaces.statusesOf(works.id).at(-1)!
  const path = '/workspaces/queries/subscriptions.json'
  await admin.post(path, { workspace: works, users: '', push_type: '1', query: [], post_statuses: [status] })
  workspaces.statuses.remove(status.id)
  const { body: rules } = await admin.get(`/workspaces/${works.id}/queries/subscription.json`)
  await admin.post(path, { ...rules.at(-1), workspace: works })
  // If the missing status were dropped, `query` and `statusIds` would both be empty, and matches()
  // would accept each post of the workspace.
  expect(getFollowRules(store).all().at(-1)!.statusIds).toEqual([status.id])
})
