// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest'
import { shops } from '../demo/organisation'
import { startServer } from '../testing'

/**
 * One server for all tests here, so what a test stores is still there for the next. They use
 * different pages and positions to keep apart.
 */
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

const field = (key: string, value: unknown) => ({ key, value })
/**
 * Gives titles in the order of the response, so the expectations below check the order as well as
 * the choice.
 */
const titles = (widgets: { fields: { key: string; value: unknown }[] }[]) =>
  widgets.map(({ fields }) => fields.find(({ key }) => key === 'title')?.value)

it('stores widgets for whom they are meant, in their order, and counts who presses them', async () => {
  const [admin, employee] = [await started.visitor('admin@demo.test'), await started.visitor('employee@demo.test')]
  const save = async (title: string, more: object[] = []) =>
    (
      await admin.post('/homepages/widgets/configs', {
        type: 'text',
        position: 9,
        fields: [field('title', title), ...more],
      })
    ).body
  const first = await save('Tous')
  const second = await save('Magasins', [field('organizationUnits', [{ value: shops.id, name: shops.name }])])
  await save('Sans les magasins', [field('excludedOrganizationUnits', [{ value: shops.id, name: shops.name }])])
  // Neither visitor belongs to group 999. The widget must stay hidden from both instead of
  // becoming one for everybody.
  await save('Ancien groupe', [field('organizationUnits', [{ value: 999, name: 'Ancien' }])])
  // New widgets go to the end, so "Tous" came first; order 9 now puts it behind the others.
  await admin.post('/homepages/widgets/orders', { orders: [{ id: first.id, order: 9 }] })

  const mine = '/homepage/widget/user/configs?position=9'
  // The employee belongs to the shops and the admin doesn't, so each sees one of the two opposite
  // widgets, followed by the one without an audience.
  expect(titles((await employee.get(mine)).body)).toEqual(['Magasins', 'Tous'])
  expect(titles((await admin.get(mine)).body)).toEqual(['Sans les magasins', 'Tous'])
  // The list for administration ignores audiences and contains all four.
  expect(titles((await admin.get('/homepage/widget/configs?position=9')).body)).toHaveLength(4)
  expect((await employee.get('/homepage/widget/configs?position=9')).status).toBe(403)
  expect((await employee.post('/homepages/widgets/configs', { type: 'text' })).status).toBe(403)

  // Two presses by the employee and one by the admin: three in total, by two people.
  for (const visitor of [employee, employee, admin]) await visitor.post('/widgets/history', { widgetId: second.id })
  expect((await admin.get(`/homepage/widgets/history/${second.id}`)).body).toMatchObject({
    uniqueCount1: 2,
    totalCount30: 3,
  })
  await admin.request('DELETE', `/api/homepages/${second.id}/widget/configs`)
  expect(titles((await employee.get(mine)).body)).toEqual(['Tous'])
})

it('lights the dot of the missions until somebody has looked, and again when something new has come', async () => {
  const [admin, employee] = [await started.visitor('admin@demo.test'), await started.visitor('employee@demo.test')]
  // An entry of a menu is itself a list of fields, and names its action under another key than a
  // button does.
  const row = [field('repeaterType', 'button'), field('repeater-button-action', 'openMissions')]
  const button = { type: 'button', fields: [field('action', 'openMissions')], position: 2 }
  const menu = { type: 'dropdown', fields: [field('children', [row])], position: 2 }
  // Saved one after the other, so that the button comes before the menu.
  for (const widget of [button, menu]) await admin.post('/navbars/widgets/configs', widget)
  const look = async () => {
    const { body } = await employee.get('/navbar/widget/user/configs?position=2')
    // Other widgets may be at this position; the two new ones are last because saving adds at the
    // end.
    return body.slice(-2).map(({ extra_data }: { extra_data: object }) => extra_data)
  }
  // A button has the colour directly, a menu has it under the name of the entry.
  const dots = (color: string) => [{ color }, { missions: { color } }]
  expect(await look()).toEqual(dots('tomato'))
  await employee.post('/navbars/clean/badge', { route: 'openMissions' })
  expect(await look()).toEqual(dots('grey'))
  // `reset` lights the dot again, in place of an actual new mission.
  await employee.post('/navbars/clean/badge', { route: 'openMissions', reset: true })
  expect(await look()).toEqual(dots('tomato'))
})
