/*
 * Checks over HTTP that settings take effect for the people they concern: switches and languages
 * saved from outdated forms, a text setting that employees read, and personal choices about
 * notices. Each test starts a server of its own and closes it at the end, so no choice leaks into
 * the next test. Where time matters, the server's clock reads a variable that the test moves.
 */
import { expect, test, vi } from 'vitest'
import { minute } from '../dates'
import { startServer } from '../testing'

test('two super-administrators who switch something at the same moment keep both', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  // Sends the complete list, as the form does: names missing from "on" go out as false, and
  // "changed" tells which one was really switched.
  const send = (changed: string, on: string[]) =>
    admin.post('/admin/configs', {
      settings: ['HAS_ONE', 'HAS_OTHER'].map((name) => ({ name, value: on.includes(name) })),
      changed,
    })
  await send('', [])
  // Both forms have found both switches off.
  await send('HAS_ONE', ['HAS_ONE'])
  // This form still sends HAS_ONE as false. Storing the whole list would undo the request before
  // it.
  await send('HAS_OTHER', ['HAS_OTHER'])
  expect(['HAS_ONE', 'HAS_OTHER'].map((name) => server.settings.isOn(name))).toEqual([true, true])

  const languages = (await admin.get('/languages')).body as { code: string; enabled: boolean }[]
  const turn = (code: string) =>
    languages.map((each) => ({ ...each, enabled: each.code === code ? !each.enabled : each.enabled }))
  const [one, other] = languages.slice(-2)
  // Both requests are built from the list read before either change, so the second one carries the
  // old state of the first language.
  for (const { code } of [one, other]) await admin.post('/languages', { languages: turn(code), changed: code })
  const now = (await admin.get('/languages')).body.slice(-2) as typeof languages
  expect(now.map(({ enabled }) => enabled)).toEqual([!one.enabled, !other.enabled])
  await server.close()
})

test('what the platform shows behind names is what its administrators have chosen', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  await admin.post('/text/configs', { config: { name: 'USER_INFORMATIONS', value: 'level_2' } })
  const employee = await visitor('employee@demo.test')
  expect((await employee.get('/user/information')).body.user_informations).toEqual({ show: 'level_2' })
  await server.close()
})

test('people get the notices that their preferences leave them', async () => {
  // The clock stands still unless the test moves it, so requests in a row happen at the same
  // moment.
  let time = Date.now()
  const { server, visitor } = await startServer({ clock: () => time })
  const { people, posts, notices } = server
  const [author, reader] = await Promise.all(['employee', 'manager'].map((who) => visitor(`${who}@demo.test`)))
  const idOf = (who: string) => people.byName(`${who}@demo.test`)!.id
  const { id: post_id } = posts.add({ workspaceId: 2, userId: idOf('employee') })
  const choose = (name: string, value: boolean) => author.post('/user/configs', { config: { name, value } })
  /** How many come to somebody, and how many of them are still to be read. */
  async function count(who: string, run: () => Promise<unknown>) {
    const known = notices.of(idOf(who)).length
    await run()
    const all = notices.of(idOf(who))
    // New notices are expected at the front: with 3 known and 5 now, the first 2 have come.
    const come = all.slice(0, all.length - known)
    return [come.length, come.filter(({ read }) => !read).length]
  }
  const comment = (one = reader) => one.post('/posts/comments', { post_id, content: 'Oui' })
  const like = () => reader.post('/posts/likes', { post_id })

  expect(await count('employee', comment)).toEqual([1, 1])
  expect(await count('manager', () => comment(author))).toEqual([1, 1]) // whoever has commented hears of the answer
  await reader.post('/user/configs', { config: { name: 'HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS', value: false } })
  expect(await count('manager', () => comment(author))).toEqual([0, 0])
  // The client lets people follow what they have commented on. That is no choice of theirs, but a later one is.
  const follow = () => reader.post(`/posts/${post_id}/users/${idOf('manager')}/subscriptions`, { type: 1 })
  await comment()
  await follow()
  // The subscription came at the same moment as the comment, so it doesn't outweigh the switch
  // that was turned off.
  expect(await count('manager', () => comment(author))).toEqual([0, 0])
  time += 2 * minute
  // The same request two minutes after the comment counts as a choice, and it wins over the
  // general switch.
  await follow()
  expect(await count('manager', () => comment(author))).toEqual([1, 1])

  await choose('HAS_ALLOW_NOTIFICATIONS_ON_LIKES_ON_MY_POSTS', false)
  expect(await count('employee', like)).toEqual([0, 0])
  await choose('HAS_DO_NOT_DISTURB', true)
  // The spy has to be in place before the comment is sent. It still calls the real method.
  const notify = vi.spyOn(server.live, 'notify')
  // Do not disturb doesn't suppress the notice: it is stored, but already marked as read.
  expect(await count('employee', comment)).toEqual([1, 0])
  const told = { notification: expect.objectContaining({ read: true }) } // open pages still learn what has changed
  expect(notify).toHaveBeenCalledWith([idOf('employee')], 'add_comment_notification', expect.objectContaining(told))
  await server.close()
})
