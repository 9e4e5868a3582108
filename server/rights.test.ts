/*
 * Sends requests to a running demo server as particular people and checks what their roles,
 * workspace rules and ownership let them see or change. The tests arrange records directly through
 * the server's stores, act through visitors signed in by e-mail, then compare statuses, bodies and
 * sometimes the stored records. All but the last share one server, so a role, rule or record
 * changed in one test stays changed for those after it. The last test starts its own server
 * because it disables nearly every account.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { demoPassword } from './demo/people'
import { demoWorkspaces } from './demo/workspaces'
import { Sponsorship } from './records/sponsorship'
import { usualMapping } from './records/staffImport'
import { startServer } from './testing'

/**
 * Assigned in `beforeAll`, so it may be read inside tests and hooks but not while the file is
 * being loaded.
 */
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

it('checks the record that an address or a body names before the route runs', async () => {
  const { workspaces, people } = started.server
  const partner = people.byName('external@demo.test')!
  // The demo data must hold a workspace that the partner can't open. Without one, `closed` is
  // undefined and the next statement throws.
  const closed = workspaces.all.find((one) => !workspaces.mayOpen(one, partner))!
  // Inserted straight into the store, so that no route has a say in creating the folder and only
  // the requests below are tested.
  const folder = workspaces.folders.insert({
    workspaceId: closed.id,
    parentId: null,
    name: 'Salaires',
    description: '',
  })

  const visitor = await started.visitor('external@demo.test')
  // Four cases in order: a folder in the closed workspace gives 403, an unknown folder 404, a body
  // that names the closed workspace 403, and a body that names no workspace 404. The workspace id
  // goes as a string, so the check has to cope with that form too.
  const statuses = [
    await visitor.get(`/folders/${folder.id}`),
    await visitor.get('/folders/999999'),
    await visitor.post('/folders', { folder_name: 'Moi', workspace_id: String(closed.id) }),
    await visitor.post('/folders', { folder_name: 'Moi' }),
  ].map(({ status }) => status)
  expect(statuses).toEqual([403, 404, 403, 404])

  // The counterpart: the same folder opens for somebody with the right, so the 403 above comes
  // from who asked and not from a broken record.
  const manager = await started.visitor('admin@demo.test')
  expect((await manager.get(`/folders/${folder.id}`)).body.name).toBe('Salaires')
})

it('keeps plain administrators out of the accounts of super-administrators', async () => {
  const { people, sessions, files } = started.server
  const chief = people.byName('admin@demo.test')!
  const plain = people.add({ email: 'plain@demo.test', first_name: 'Ada', last_name: 'Roux', roles: ['ROLE_ADMIN'] })
  // `visitor` is given nothing but an e-mail address, so a person added by a test needs the common
  // demo password before signing in.
  await sessions.setPassword(plain, demoPassword)
  const administrator = await started.visitor(plain.email)
  const account = `/api/users/${chief.id}`
  const user = { ...chief, email: plain.email.replace('plain', 'other'), update_roles: { ROLE_ADMIN_BLOG: false } }
  // Addresses that act on the chief's account, the last one through the workspace rules. `request`
  // takes the whole address with /api, whereas `get`, `post` and `put` take the part below it.
  const doors = [
    ['PUT', `${account}/admin`, { user }],
    ['DELETE', account],
    ['PUT', `${account}/enable`],
    ['PUT', `${account}/anonymize`],
    ['PUT', `${account}/erase/points`],
    ['POST', `${account}/avatar`],
    ['DELETE', `/api/workspaces/rules/${chief.id}`],
  ] as const
  // The address stands on both sides of the comparison so that a failure shows which request was
  // let through.
  for (const [method, address, body] of doors)
    expect([address, (await administrator.request(method, address, body)).status]).toEqual([address, 403])

  // An import whose only row carries the chief's e-mail and a new password. Counted from zero,
  // "Mot de passe" is column 4, which is what `password: '4'` in the mapping below points to.
  const list = new TextEncoder().encode(`Nom;Prénom;E-mail;Clé;Mot de passe\nVolé;Compte;${chief.email};9;Un-autre-1`)
  const file = files.keepContent(list, { name: 'liste.csv', type: 'text/csv' }, plain)
  // Updating passwords is switched on explicitly, so the import has been asked to replace the
  // password and can't pass the test merely by lacking the option.
  const configs = { ...usualMapping, password: '4', create_user: true, update_password: true }
  const { body: config } = await administrator.post('/import/employee/config', { config: { name: 'Vol', configs } })
  const answer = await administrator.post('/imports/employees', { file: { hard_name: file.id }, configId: config.id })
  // Both halves matter: the answer counts one enabled employee, so the row was not simply dropped,
  // and yet the chief's old password still holds.
  expect([answer.body.enabledEmployees, await sessions.isPassword(chief, demoPassword)]).toEqual([1, true])

  // Acting as somebody else by the header is allowed here and answers 200, but the key must not
  // come along. Searching the serialised body finds it at whatever depth it sits.
  people.all.update(people.byName('manager@demo.test')!.id, { api_key: 'secret' })
  const assisted = await administrator.get('/user/information', { 'x-switch-user': 'manager@demo.test' })
  expect([assisted.status, JSON.stringify(assisted.body).includes('secret')]).toEqual([200, false])
})

it('tells plain administrators nothing of who reads in a hidden workspace, and lets them change nothing', async () => {
  const { people, sessions, workspaces, organisation } = started.server
  const plain = people.add({ email: 'lea@demo.test', first_name: 'Léa', last_name: 'Roux', roles: ['ROLE_ADMIN'] })
  await sessions.setPassword(plain, demoPassword)
  const administrator = await started.visitor(plain.email)
  const [reader, other] = ['manager', 'external'].map((name) => people.byName(`${name}@demo.test`)!)
  // Picks a workspace that `other` can't read yet. The last expectation of this test relies on
  // that starting point, because it looks for a right that must not have been gained.
  const hidden = workspaces.all.find((one) => !workspaces.ruleOf(one, other).is_readable)!
  workspaces.all.update(hidden.id, { hidden: true })
  // The reader gets a right that the administrator lacks. It serves as the contrast in the
  // autocomplete check and as the right that copying might pass on.
  workspaces.setRule(hidden, reader, { is_readable: true })

  for (const list of ['followers', 'followers/email', 'admins'])
    expect((await administrator.get(`/workspaces/${hidden.id}/${list}`)).status).toBe(403)
  // The criteria are empty, so the workspace decides the outcome and not a search text: the
  // administrator gets no names, the reader gets some.
  const mentioned = `/users/autocomplete?criteria=&workspaceId=${hidden.id}`
  const found = [administrator, await started.visitor(reader.email)].map((one) => one.get(mentioned))
  expect((await Promise.all(found)).map(({ body }) => body.length > 0)).toEqual([false, true])
  // Tries to hand the reader's rights to `other` by copying them. The status isn't looked at; what
  // counts is the rule that `other` has at the end.
  await administrator.put(`/users/${other.id}/admin`, { user: { to_copy: { id: reader.id } } })
  const level = organisation.levels.all()[0]
  // A second way round: a right for a whole level that names the hidden workspace.
  const rights = { name: 'Tous', levelsId: { 1: [level] }, level_rights_update: { [hidden.id]: { is_readable: true } } }
  await administrator.post('/levels/rights', { object: rights })
  // The rule itself is stored, but without the right to the hidden workspace. `toMatchObject`
  // compares the length of arrays, so `rights: []` demands an empty list. `at(-1)` takes the
  // newest record.
  expect(organisation.levelRules.all().at(-1)).toMatchObject({ levels: [level.id], rights: [] })
  expect(workspaces.ruleOf(hidden, other).is_readable).toBe(false)
  // Puts the workspace back, since later tests use the same server.
  workspaces.all.update(hidden.id, { hidden: false })
})

it('lets whoever only writes in a secret workspace mention its readers, and nobody from outside', async () => {
  const { people, workspaces } = started.server
  const mentioned = `/users/autocomplete?criteria=&workspaceId=${demoWorkspaces.committee}`
  const names = ['employee@demo.test', 'external@demo.test']
  const secret = workspaces.all.get(demoWorkspaces.committee)!
  // Neither person may read. Only the first, the employee, may write, so writing is the one
  // difference between the two answers compared below.
  for (const name of names)
    workspaces.setRule(secret, people.byName(name)!, { is_readable: false, is_writable: name === names[0] })
  const visitors = await Promise.all(names.map((name) => started.visitor(name)))
  const found = await Promise.all(visitors.map((visitor) => visitor.get(mentioned)))
  expect(found.map(({ body }) => body.length > 0)).toEqual([true, false])
})

it('lets nobody into a workspace, or write there, who belongs to none of its groups', async () => {
  const { people, workspaces, posts } = started.server
  const partner = people.byName('external@demo.test')!
  const visitor = await started.visitor(partner.email)
  const workspace = workspaces.all.get(demoWorkspaces.garden)!
  // A group that the partner doesn't belong to yet. Both settings below are switched on but
  // limited to it, so membership alone should decide.
  const group = { id: 999 }
  workspaces.all.update(workspace.id, {
    subscription_management_read_by_user: true,
    subscription_management_read_by_user_ous: [group],
    subscription_management_write_by_user: true,
    subscription_management_write_by_user_ous: [group],
  })
  workspaces.setRule(workspace, partner, { is_readable: false, is_writable: false })
  // Sends types 0 and 1 to the partner's own rule; the address takes the id of the rule, not of
  // the workspace. `Promise.all` keeps the order, so the statuses belong to 0 and 1 whichever
  // answer arrives first.
  const choose = async () => {
    const answers = [0, 1].map((type) =>
      visitor.put(`/workspaces/${workspaces.ruleOf(workspace, partner).id}/rule/user`, { type }),
    )
    return (await Promise.all(answers)).map(({ status }) => status)
  }
  expect(await choose()).toEqual([403, 403])
  // Joining the group is the only change between the two calls of `choose`, so it alone explains
  // the step from 403 to 200. The cast is needed because the group here is a bare id.
  people.all.update(partner.id, { organizational_units: [group as never] })
  expect(await choose()).toEqual([200, 200])

  // Inside, partners still don't see who else reads there, and move only their own posts.
  const post = posts.all.find((one) => one.workspaceId === workspace.id && one.userId !== partner.id)!
  // The post was chosen with `userId !== partner.id`, so moving it would touch somebody else's
  // post.
  const statuses = [
    await visitor.get(`/workspaces/${workspace.id}/followers`),
    await visitor.put(`/posts/${post.id}/folder`, { folder_id: null }),
  ].map(({ status }) => status)
  expect(statuses).toEqual([403, 403])
})

it('lets whoever manages a workspace name its files and delete its posts, unless those are frozen', async () => {
  const { files, people, posts, workspaces } = started.server
  const { garden } = demoWorkspaces
  const author = people.byName('external@demo.test')!
  const post = posts.all.find(({ workspaceId, attachmentIds }) => workspaceId === garden && attachmentIds.length > 0)!
  // The post and its file are both given to the partner, so neither of the people who ask below is
  // allowed in as author or uploader.
  posts.all.update(post.id, { userId: author.id })
  const file = files.attachments.update(post.attachmentIds[0], { personId: author.id })!
  // Renames the file first and deletes the post second, while the post still holds the file. A
  // successful deletion uses the post up, so the call that expects one has to come last.
  const asks = async (email: string) => {
    const visitor = await started.visitor(email)
    const named = await visitor.put(`/attachments/${file.id}`, { name: 'semis.pdf' })
    return [named.status, (await visitor.request('DELETE', `/api/posts/${post.id}`)).status]
  }
  expect(await asks('employee@demo.test')).toEqual([403, 403])
  workspaces.all.update(garden, { not_editable: true })
  // Frozen, the workspace still lets its manager rename the file, but refuses to delete the post.
  // Unfreezing it makes the same deletion pass.
  expect(await asks('pauline.soulie@orival.test')).toEqual([200, 403])
  workspaces.all.update(garden, { not_editable: false })
  expect(await asks('pauline.soulie@orival.test')).toEqual([200, 200])
})

it('leaves a file to what has taken it: its uploader may no longer be allowed to change that', async () => {
  const { files, missions, people, posts, workspaces } = started.server
  const uploader = people.byName('external@demo.test')!
  const visitor = await started.visitor(uploader.email)
  const form = new FormData()
  form.append('file', new Blob(['Plan']), 'plan.txt')
  form.append('save', 'true')
  // Uploaded by the visitor and attached to nothing, so this is the case in which the uploader
  // keeps the say over the file.
  const loose = (await visitor.post('/attachments', form)).body.attachment.id
  const photo = missions.submits.find(({ attachmentIds }) => attachmentIds.length > 0)!.attachmentIds[0]
  // A file from a post in a workspace that the uploader may not open; `photo` above comes from
  // what somebody submitted for a mission.
  const inClosedFeed = posts.all.find(
    ({ workspaceId, attachmentIds }) =>
      attachmentIds.length > 0 && !workspaces.mayOpen(workspaces.all.get(workspaceId)!, uploader),
  )!.attachmentIds[0]
  // Makes the visitor the recorded uploader of both files. Otherwise the 403s would only show that
  // strangers are refused, not that the use of a file outweighs who uploaded it.
  for (const id of [photo, inClosedFeed]) files.attachments.update(id, { personId: uploader.id })
  const ask = async (id: number) => [
    (await visitor.put(`/attachments/${id}`, { name: 'autre.txt' })).status,
    (await visitor.request('DELETE', `/api/attachments/${id}`)).status,
  ]
  // Each pair is renaming, then deleting. Only the loose file allows both.
  expect([await ask(loose), await ask(photo), await ask(inClosedFeed)]).toEqual([
    [200, 200],
    [403, 403],
    [403, 403],
  ])
})

it('shows the code of a live survey to those who present it', async () => {
  const { campaigns } = started.server
  const { id, participation_code } = campaigns.all.find(({ is_event }) => Boolean(is_event))!
  // A code missing from the body reads as undefined, which is what the employee should get while
  // the administrator gets the stored code.
  const codeFor = async (email: string) =>
    (await (await started.visitor(email)).get(`/dashboard/surveys/${id}/campaign`)).body.participation_code
  expect([await codeFor('admin@demo.test'), await codeFor('employee@demo.test')]).toEqual([
    participation_code,
    undefined,
  ])
})

it('lets people reach only whom they may, also by a direct request', async () => {
  const { people, workspaces, campaigns, organisation } = started.server
  const { garden, decor } = demoWorkspaces
  // Adds a person with the given roles and limits and returns their signed-in visitor. `more` is
  // spread last, so it can override the defaults.
  const add = async (name: string, more: object) => {
    const person = people.add({ email: `${name}@demo.test`, first_name: name, last_name: 'Roux', ...more })
    await started.server.sessions.setPassword(person, demoPassword)
    return started.visitor(person.email)
  }
  const confined = { ROLE_SURVEY: [garden] }
  // Both roles are confined to target 3, but only the survey role is also confined to the garden
  // workspace.
  const manager = await add('garden', {
    roles: ['ROLE_INTERNAL', 'ROLE_SURVEY', 'ROLE_SUPER_MISSION'],
    campaign_restricted_targets: { ROLE_SURVEY: '3', ROLE_SUPER_MISSION: '3' },
    campaign_restricted_workspaces: confined,
  })
  const create = async (target: number, ids: number[] = []) =>
    (await manager.post('/dashboard/surveys/campaigns', { title: 'Avis', target, workspaces_target: ids })).status
  // Target 0 is outside the limit, target 3 with another workspace is too, and target 3 with the
  // garden passes. The accepted one comes last and is the survey that `own` picks up below.
  expect([await create(0), await create(3, [decor]), await create(3, [garden])]).toEqual([403, 403, 200])
  // The same limit for the other role: a mission with target 0 is refused, and so the newest
  // campaign is still the survey.
  const mission = { title: 'Vitrine', steps: [{ title: 'Décorer' }], target: 0 }
  expect((await manager.post('/dashboard/missions/campaigns', mission)).status).toBe(403)
  const own = campaigns.all.all().at(-1)!
  // An audience that was allowed at creation must not be widened afterwards. With `{}` only the
  // title is sent, and that change passes.
  const widen = async (audience: object) =>
    (await manager.put(`/dashboard/surveys/${own.id}/campaign`, { title: 'Avis', ...audience })).status
  expect([await widen({ target: 0 }), await widen({ workspaces_target: [decor] }), await widen({})]).toEqual([
    ...[403, 403, 200],
  ])

  const ambassador = await add('ambassador', {
    roles: ['ROLE_INTERNAL', 'ROLE_TOP_AMBASSADOR'],
    post_restricted_workspaces: [garden],
  })
  // Suggesting a post follows `post_restricted_workspaces`: the decor workspace is refused and the
  // garden accepted.
  const suggest = async (id: number) =>
    (await ambassador.post('/posts', { suggest: true, content: 'Une idée', workspaces: [{ id }] })).status
  expect(workspaces.all.get(garden)).toBeDefined()
  expect([await suggest(decor), await suggest(garden)]).toEqual([403, 200])

  const [shop, other] = started.server.missions.levels.map(({ id }) => id)
  const reviewer = await add('reviewer', {
    roles: ['ROLE_INTERNAL', 'ROLE_MISSION'],
    campaign_restricted_targets: { ROLE_MISSION: '4' },
    missions_manager_levels_ids: [shop],
  })
  // The reviewer manages only the level `shop`. Neither target 0 nor the other level may be
  // reached, even though the request is sent directly and not chosen from a list.
  const remind = async (audience: object) =>
    (await reviewer.post('/users/send/notifications', { notification: { title: 'Oh', message: 'Ah', ...audience } }))
      .status
  expect([
    await remind({ notificationTarget: '0' }),
    await remind({ levels: [other] }),
    await remind({ levels: [shop] }),
  ]).toEqual([403, 403, 200])

  // The rule applies to the reviewer's role, whatever the level, and empties the autocomplete. It
  // comes after the reminders so that they are judged without it.
  organisation.hidingRules.add({ roles: ['ROLE_MISSION'], levels: [], role_to_apply: 'ROLE_HIDE_LIST_USERS' })
  expect((await reviewer.get('/users/autocomplete?criteria=a')).body).toEqual([])

  // People may set some of their own options, but not one that would grant them a feature:
  // `HAS_BLOG` is refused.
  const set = async (name: string) => (await ambassador.post('/user/configs', { config: { name, value: 1 } })).status
  expect([await set('HAS_DO_NOT_DISTURB'), await set('HAS_BLOG')]).toEqual([200, 403])
})

it('opens nobody’s files by naming them in a form', async () => {
  const { files, people, campaigns } = started.server
  const [{ id: personId }, manager] = ['admin', 'manager'].map((name) => people.byName(`${name}@demo.test`)!)
  // The file belongs to the administrator. Only the id of the owner is given here, hence the cast.
  const upload = files.keepContent(new Uint8Array(9), { name: 'salaires.csv', type: 'text/csv' }, {
    id: personId,
  } as never)
  const { id } = files.attach(upload)
  const visitor = await started.visitor(manager.email)
  // Names the foreign file in three members and claims the administrator as owner, all in one
  // form.
  const named = { documentIds: [id], pictureIds: [id], imageId: id, ownerId: personId }
  await visitor.post('/dashboard/socials', { title: 'Fichiers', target: '0', status: 2, ...named })
  // Added after signing in, so that the article below is accepted. Its content refers to the file
  // by address, another way of naming it.
  people.all.update(manager.id, { roles: [...manager.roles, 'ROLE_ADMIN'] })
  const contents = { fr: { name: 'Aide', content: `<img src="/api/download/attachments/${id}/internal.json">` } }
  const page = { is_homescreen: true, target: 0, contents }
  expect((await visitor.post('/helpdesks/articles', { article: page })).status).toBe(200)
  // The campaign was created, but under the person who sent it: the `ownerId` of the form was
  // ignored.
  expect(campaigns.all.all().at(-1)).toMatchObject({ title: 'Fichiers', ownerId: manager.id })
  // After both forms, and even with the administrator role, the file stays closed to the manager.
  expect((await visitor.get(`/download/attachments/${id}/internal.json`)).status).toBe(403)
})

it('tells readers of a shared tag nothing of who manages it, whatever it comes with', async () => {
  const { posts, people, slots } = started.server
  const [reader, manager] = ['employee', 'manager'].map((who) => people.byName(`${who}@demo.test`)!)
  // `includes` compares by identity, so this relies on `tagsFor` returning the very objects that
  // the store holds.
  const tag = posts.tags.find((one) => one.admin && posts.tagsFor(reader).includes(one))!
  // Gives the tag a manager, so that there is something to leak; without one, the final check
  // could pass for nothing.
  posts.tags.update(tag.id, { managerIds: [manager.id] })
  const [post] = posts.feed(reader, () => true)
  const visitor = await started.visitor(reader.username)
  const { body } = await visitor.put(`/posts/${post.id}/tag`, { tag_id: tag.id })
  // Tagging a post must return the same view of the tag as asking for the tag itself.
  expect(body).toEqual((await visitor.get(`/tags/${tag.id}`)).body)
  slots.tracks.update(slots.tracks.all()[0].id, { tagId: tag.id })
  const records = [body, slots.trackRecord(slots.tracks.all()[0])]
  // Searches the serialised records for the member names, so that a tag nested in a track is
  // covered as well.
  expect(JSON.stringify(records)).not.toMatch(/managerIds|personId/)
})

it('names no campaign on a colleague’s page that isn’t meant for whoever looks at it', async () => {
  const { campaigns } = started.server
  const { campaignId, personId } = campaigns.shares.all()[0]
  const partner = await started.visitor('external@demo.test')
  // Collects the campaign ids on the first page of the colleague's activities; entries without a
  // campaign add nothing.
  const told = async () => {
    const { body } = await partner.get(`/campaign/all/activities/with/trophies?page=1&user=${personId}`)
    return body.activities.flatMap(({ campaign }: { campaign?: { id: number } }) => campaign?.id ?? [])
  }
  const seen = []
  // For everybody, then for staff alone.
  for (const target of ['0', '1'] as const) {
    // The first round proves that the campaign does appear on that page, so its absence in the
    // second comes from the target alone. Each change has to be stored before the page is read
    // again.
    campaigns.all.update(campaignId, { target })
    seen.push((await told()).includes(campaignId))
  }
  expect(seen).toEqual([true, false])
})

it('finds no posts by a tag that a colleague keeps for themselves', async () => {
  const { posts, people } = started.server
  const [reader, colleague] = ['employee', 'manager'].map((who) => people.byName(`${who}@demo.test`)!)
  // A copy of an existing tag turned into the colleague's own. Clearing the id keeps the copy from
  // carrying that of the original.
  const tag = posts.tags.insert({ ...posts.tags.all()[0], id: undefined, admin: false, personId: colleague.id })
  const [post] = posts.feed(reader)
  // The post is one that the reader can see anyway, so an empty result is due to the tag and not
  // to the post.
  posts.all.update(post.id, { tagIds: [...post.tagIds, tag.id] })
  const visitor = await started.visitor(reader.username)
  expect((await visitor.get(`/posts/all/admintags?selectedTagsId[]=${tag.id}`)).body).toEqual([])
  expect((await visitor.get(`/posts/paging?tag_id=${tag.id}`)).status).toBe(403)
  expect((await visitor.get(`/alt/search?postId=${post.id}&tag=${tag.id}`)).body.posts).toEqual([])
})

it('leaves what waits to the administrators while nobody else can decide', async () => {
  // A server of its own: disabling the accounts below would break the tests that share `started`.
  const { server, visitor } = await startServer()
  const { people, notices, slots, workspaces, blog } = server
  const author = people.byName('employee@demo.test')!
  people.all.update(author.id, { roles: [...author.roles, 'ROLE_TOP_AMBASSADOR'] })
  const plain = people.add({ email: 'last@demo.test', first_name: 'Noé', last_name: 'Roux', roles: ['ROLE_ADMIN'] })
  await server.sessions.setPassword(plain, demoPassword)
  // Leaves only the author and the plain administrator enabled, so whoever would normally decide
  // is out and the requests below have to fall to the administrator.
  for (const { id } of people.all.all())
    if (![author.id, plain.id].includes(id)) people.all.update(id, { enabled: false })
  const [employee, administrator] = [await visitor(author.email), await visitor(plain.email)]
  const ask = async (path: string) => (await administrator.get(path)).body
  const told = () => notices.of(plain.id).map(({ type }) => type)

  const { body: missions } = await employee.get('/dashboard/all/rm/realizations?status=')
  const mission = missions.find(({ title }: { title: string }) => title === 'Vérification des extincteurs')
  const missionId = mission.id
  // Both steps are submitted one after the other, and only then is the mission sent for review.
  for (const stepIndex of [0, 1])
    await employee.post('/dashboard/missions/campaigns/submits', { missionId, stepIndex, answer: 1, answer_files: [] })
  await employee.post('/dashboard/missions/campaigns/histories/tos/reviews', { missionId })
  const levelId = mission.submit_level.id
  const verdict = { missionId, submitLevelId: levelId, stepIndex: 0, status: 'VALIDATED' }
  // The level of the mission now counts among those that the administrator manages, though nobody
  // gave it to this account.
  expect((await ask('/user/information')).missions_manager_levels_ids).toContain(levelId)
  expect((await ask('/dashboard/mission/dr/realizations'))[0]).toMatchObject({ missionId, levelId })
  expect((await administrator.post('/dashboard/reviews/missions/campaigns/submits', verdict)).status).toBe(200)

  // A track that books automatically would leave nothing to decide, so one that doesn't is needed.
  const track = slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!
  const { body: free } = await employee.get(`/slots?track=${track.id}&status=free`)
  await employee.post(`/slots/slot/${free.slots[0].id}/booking`, { title: 'Les jonquilles' })
  const booking = (await ask('/slots/for-admin')).slots.find(({ id }: { id: number }) => id === free.slots[0].id)
  // Arrays must match in length, so the administrator has to be the only one named.
  expect(booking.track.trackWorkspaceAdmins).toMatchObject([{ id: plain.id }])
  const accepted = await administrator.put(`/slots/slot/${booking.id}/status`, { status: 'waiting_for_post' })
  expect(accepted.status).toBe(200)

  // Takes a workspace that has an owner on record, to show that a disabled owner doesn't keep the
  // suggestion from reaching the administrator.
  const workspace = workspaces.all.find((one) => Boolean(one.ownerId) && workspaces.maySuggest(one, author))!
  await employee.post('/posts', { suggest: true, workspaces: [workspace.id], content: '<p>Une idée</p>' })
  const [{ post }] = (await ask('/users/posts/suggested')).slice(-1)
  expect((await administrator.post('/posts/suggested', { post_id: post.id, accepted: true })).status).toBe(200)

  const article = blog.articles.find((one) => blog.mayRead(one, author))!
  // Marked as containing a forbidden word, so the comment waits for review and is not published at
  // once.
  const written = { blog_article_id: article.id, content: '<p>…</p>', has_forbidden_word: true }
  const { body: comment } = await employee.post('/blog-article/comments', written)
  expect((await ask('/users/comments/review')).map(({ id }: { id: number }) => id)).toContain(comment.id)
  expect((await administrator.put(`/comments/${comment.id}/publish`)).status).toBe(200)

  const sponsorship = new Sponsorship(server)
  // The client is assigned to the manager, whose account is disabled here. The administrator can
  // therefore take over the lead and becomes its owner.
  sponsorship.accept({ ...sponsorship.clients.all()[0], ownerId: people.byName('manager@demo.test')!.id })
  const [lead] = await ask('/sponsorship/leads?status=new')
  expect((await administrator.put(`/sponsorship/lead/preempt/${lead.id}`)).body.owner.id).toBe(plain.id)

  // Newest first, the reverse of the steps above: mission, slot, post, comment, lead. The exact
  // list also proves that each step told the administrator once and that nothing else did.
  expect(told()).toEqual(['sponsorship_new_lead', 'comment', 'post', 'slot_booking', 'realization'])
  // `afterAll` closes only the shared server, so this one has to be closed here.
  await server.close()
})
