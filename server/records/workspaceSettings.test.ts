/*
 * Drives one running server over HTTP and also reads and changes its records directly, to check
 * what saving, copying, moving and deleting do to workspaces, their categories, forms and posts.
 * The server starts once and nothing is reset between tests, so records that an earlier test has
 * changed stay changed for the later ones. Requests go through the administrator's session unless
 * a test opens another. Where a route would refuse a value, the test writes it into the store
 * itself.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer, type Visitor } from '../testing'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
})
afterAll(() => started.server.close())

it('keeps a workspace that comes back whole, and gives the rights that a setting adds', async () => {
  const { workspaces, people } = started.server
  const works = workspaces.all.find(({ name }) => name === 'Comité Orival 2030')!
  // The store changes `works` itself on an update, so the old state has to be a deep copy to
  // compare with.
  const before = structuredClone(works)
  // This is the record as clients get it, with computed members such as `reader` and `category`.
  // Sending it back whole must store none of them, which the comparison with `before` checks.
  const record = (await admin.get(`/workspaces/${works.id}`)).body
  const person = people.byName('employee@demo.test')!
  expect(workspaces.ruleOf(works, person).is_readable).toBe(false)
  // This setting is one of those that `readSettings` drops unless a super-administrator sends it,
  // so the visitor needs that role here.
  const answer = await admin.put(`/workspaces/${works.id}`, { ...record, readable_by_default_for_internals: true })
  expect(answer.body).toMatchObject({ name: works.name, category: { id: works.categoryId } })
  expect(works).toEqual({ ...before, readable_by_default_for_internals: true })
  expect(workspaces.ruleOf(works, person).is_readable).toBe(true)

  // When the setting is switched off, everybody keeps the right, even people who have never opened the workspace.
  const readers = workspaces.peopleWith(works, 'is_readable').length
  // With nobody or only a few readers, the equal counts below would prove little.
  expect(readers).toBeGreaterThan(100)
  // `peopleWith` asks about each person, while the number in the answer comes from `crowdWith` and
  // a cache. Both ways must agree.
  expect((await admin.get(`/workspaces/${works.id}`)).body.reader).toBe(readers)
  await admin.put(`/workspaces/${works.id}`, record)
  expect((await admin.get(`/workspaces/${works.id}`)).body.reader).toBe(readers)

  // A single space is trimmed to an empty name, which is refused.
  expect((await admin.put(`/workspaces/${works.id}`, { ...record, name: ' ' })).status).toBe(400)
  const employee = await started.visitor('employee@demo.test')
  // The employee can still read the workspace at this point, but that isn't enough to change its
  // settings.
  expect((await employee.put(`/workspaces/${works.id}`, record)).status).toBe(403)
})

it('leaves the owner of a workspace their rights, whoever’s rights are copied there or to them', async () => {
  const { workspaces, people } = started.server
  const [source, target] = ['Comité Orival 2030', 'Jardin et plantes'].map((name) =>
    workspaces.all.find((each) => each.name === name)!,
  )
  const [owner, stranger] = [people.all.get(target.ownerId)!, people.byName('external@demo.test')!]
  // The owner of the target loses all rights in the source, so a plain copy would carry these
  // refusals over to their own workspace.
  workspaces.setRule(source, owner, { is_readable: false, is_writable: false, is_admin: false })
  await admin.put(`/workspaces/${source.id}/rules/${target.id}/copy`, {})
  // This person's rights are copied to the owner next. That only tests something if they have none
  // in the target.
  expect(workspaces.isListed(target, stranger)).toBe(false)
  expect(workspaces.isListed(target, owner)).toBe(true)
  await admin.put(`/users/${owner.id}/admin`, { user: { to_copy: { id: stranger.id } } })
  expect(workspaces.isListed(target, owner)).toBe(true)
})

it('names the PDF of a post as its workspace says', async () => {
  const { workspaces, posts, people } = started.server
  const workspace = workspaces.all.find(({ posts_pdf }) => Boolean(posts_pdf))!
  // The last placeholder is unknown to the server and must stay in the name as it is written.
  const custom_pdf_export_filename = '%date_year% %author_lastname% %post_id% %autre%'
  workspaces.all.update(workspace.id, { custom_pdf_export_filename })
  const post = posts.all.find((each) => each.workspaceId === workspace.id && posts.isPublished(each))!
  const { headers } = await admin.get(`/posts/${post.id}/pdf`)
  const name = `${post.created_at.slice(0, 4)} ${people.ref(post.userId).last_name} ${post.id} %autre%.pdf`
  // The header carries the name percent-encoded: a space becomes %20, and %autre% becomes
  // %25autre%25.
  expect(headers.get('content-disposition')).toContain(encodeURIComponent(name))
})

it('draws an icon in a colour, whatever was stored as one', async () => {
  const { id } = started.server.workspaces.all.all()[0]
  // The quote and bracket would end an attribute and its tag, so that the rest became an element
  // of its own if it were written into the SVG unescaped.
  const icon_color = '#fff"/><script>alert(1)</script>'
  const record = (await admin.get(`/workspaces/${id}`)).body
  expect(await admin.put(`/workspaces/${id}`, { ...record, icon_color })).toMatchObject({
    status: 400,
    body: { error: 'REFUSED_COLOR', errors: { icon_color: ['REFUSED_COLOR'] } },
  })
  // The route has just refused this value, so it is put into the store directly, to see how the
  // drawing copes with it.
  started.server.workspaces.all.update(id, { icon_color })
  const { body, headers } = await admin.get(`/download/workspace/icon/workspace-${id}.svg`)
  expect(body).not.toContain('<script')
  expect(headers.get('content-security-policy')).toContain('sandbox')
})

it('takes all that lies in a workspace away with it, and whatever points there', async () => {
  const { store, workspaces, posts, discussions, organisation, campaigns, slots, sharedDocuments } = started.server
  const { id } = workspaces.all.find(({ name }) => name === 'Vie des équipes')!
  organisation.saveUnit({ ...organisation.units.all()[0], id: undefined, readable_workspaces_target: [id] })
  const [campaign] = campaigns.all.all()
  // One campaign points to the workspace in two ways, in a list of targets and by a single number.
  // Deletion treats them separately.
  campaigns.all.update(campaign.id, { target: 3, workspaces_target: [{ id }], internalWorkspaceId: id })
  slots.tracks.update(slots.tracks.all()[0].id, { workspaceIds: [id] })
  sharedDocuments.resources.update(sharedDocuments.resources.all()[0].id, { action: { workspaceId: id } })
  const user = { id: campaign.ownerId }
  await admin.post('/export/pdf', { type: 'week', workspaces_target: [{ id }], workspace: { id: String(id) }, user })
  const level = organisation.levels.all()[0]
  const rights = { name: 'Tous', levelsId: { 1: [level] }, level_rights_update: { [id]: { is_readable: true } } }
  await admin.post('/levels/rights', { object: rights })

  // The numbers have to be collected now, since the posts can't be found any more after the
  // deletion.
  const postIds = posts.all.filter(({ workspaceId }) => workspaceId === id).map((post) => post.id)
  // Searches the stored text for the number under any key that ends like a workspace reference,
  // alone or in a list. For workspace 12, `"workspaceIds":[3,12]` matches, but `"workspaceId":123`
  // doesn't, because of the word boundaries.
  const references = new RegExp(
    `"\\w*(workspace_?ids?|workspaces_target)":(\\[[^\\]]*)?\\b${id}\\b|"postId":(${postIds.join('|')})\\b`,
    'i',
  )
  // Points stay, removed files can come back, and a trigger without its places would apply everywhere.
  const staying = ['rewards', 'removed_attachments', 'triggers']
  const referring = () =>
    store.copy().flatMap(([name, records]) => (references.test(records) && !staying.includes(name) ? name : []))
  const before = referring()
  // Each of these must refer to the workspace beforehand, or the empty list after the deletion
  // would prove nothing.
  for (const name of ['campaigns', 'level_rules', 'organizational_units', 'pdf_exports', 'posts', 'tracks'])
    expect(before).toContain(name)
  await admin.request('DELETE', `/api/workspaces/${id}`)
  expect(referring()).toEqual([])
  // Comments and likes name their post by `kind` and `subjectId`, which the expression above
  // doesn't look for.
  for (const all of [discussions.comments, discussions.likes] as { filter: typeof discussions.likes.filter }[])
    expect(all.filter(({ kind, subjectId }) => kind === 'post' && postIds.includes(subjectId))).toEqual([])

  // Whatever reads the cleaned records must still work. The path stands beside the status so that
  // a failure shows which request it was.
  for (const path of ['/full/tree', '/posts/all?page=1', '/user/information', '/tree', '/exports/pdf', '/tracks'])
    expect([path, (await admin.get(path)).status]).toEqual([path, 200])
  const rule = organisation.levelRules.all().at(-1)!
  expect((await admin.put(`/levels/${rule.id}/rights`, { object: rights })).status).toBe(200)
})

it('gives a new field no number under which posts keep answers to a deleted one', async () => {
  const save = async (form: object) => (await admin.post('/workspaces/forms', { workspaceForm: form })).body
  const [first, last] = ['Objet', 'Lieu'].map((label) => ({ type: 'text', label }))
  const form = await save({ name: 'Visite', workspace_form_inputs: [first, last] })
  const [kept, deleted] = form.workspace_form_inputs
  await save({ ...form, workspace_form_inputs: [kept] })
  // The second field is sent without an id, so it counts as new. If the first two had 1 and 2, it
  // must get 3, though 2 is free again.
  const { workspace_form_inputs: fields } = await save({ ...form, workspace_form_inputs: [kept, first] })
  expect(fields.map(({ id }: { id: number }) => id)).toEqual([kept.id, deleted.id + 1])
})

it('never puts a category below itself', async () => {
  const { categories } = started.server.workspaces
  const inner = categories.find(({ parentId }) => parentId !== null)!
  // This would close a circle, in which methods that climb from parent to parent, such as
  // `isArchived`, would never end.
  const answer = await admin.put(`/categories/${inner.parentId}`, { parent: { id: inner.id } })
  expect([answer.status, categories.get(inner.parentId)!.parentId]).toEqual([409, null])
})

it('lists the posts of a category whatever the depth at which they lie', async () => {
  const { categories, all } = started.server.workspaces
  const workspace = all.find(({ categoryId }) => Boolean(categories.get(categoryId)?.parentId))!
  const inner = categories.get(workspace.categoryId)!
  // Reads the posts by both routes that take a category, since each has to look into the
  // categories below.
  const read = async () => [
    (await admin.get(`/categories/${inner.parentId}/posts`)).body.map(({ post }: { post: { id: number } }) => post.id),
    (await admin.get(`/posts/paging?category_id=${inner.parentId}`)).body,
  ]
  const before = await read()
  // The new category lies two levels below the one that is asked for, so looking only at its
  // direct children would lose the posts.
  const deepest = (await admin.post('/categories', { name: 'Au fond', parent: { id: inner.id } })).body
  all.update(workspace.id, { categoryId: deepest.id })
  expect(before[0].length).toBeGreaterThan(0)
  expect(await read()).toEqual(before)
})
