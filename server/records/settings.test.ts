import { expect, test } from 'vitest'
import { startServer } from '../testing'

test('two super-administrators who switch something at the same moment keep both', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  const send = (changed: string, on: string[]) =>
    admin.post('/admin/configs', {
      settings: ['HAS_ONE', 'HAS_OTHER'].map((name) => ({ name, value: on.includes(name) })),
      changed,
    })
  await send('', [])
  // Both forms have found both switches off.
  await send('HAS_ONE', ['HAS_ONE'])
  await send('HAS_OTHER', ['HAS_OTHER'])
  expect(['HAS_ONE', 'HAS_OTHER'].map((name) => server.settings.isOn(name))).toEqual([true, true])

  const languages = (await admin.get('/languages')).body as { code: string; enabled: boolean }[]
  const turn = (code: string) =>
    languages.map((each) => ({ ...each, enabled: each.code === code ? !each.enabled : each.enabled }))
  const [one, other] = languages.slice(-2)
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
