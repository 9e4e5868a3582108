/** What comes by itself moves nothing under a finger. */
import { emailOf, expect, settle } from './fixtures'
import { test } from './fingers'

test('neither a new release nor a message moves the conversations under a finger', async ({
  openByTouch,
  server,
  clock,
}) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  const rows = page.locator('.channel-list [data-record]')
  const names = rows.locator('.name')
  await rows.first().waitFor()
  await settle(page)
  const before = await names.allTextContents()
  const aim = rows.nth(2)
  const place = await aim.boundingBox()
  const lift = await finger.hold(aim, 0)

  await page.route('**/version.json*', (route) => route.fulfill({ json: { build_id: 'next' } }))
  await clock.forward(11 * 60_000)
  await page.evaluate(() => void dispatchEvent(new Event('focus')))
  const last = server.chat.channels.get(Number(await rows.last().getAttribute('data-record')))!
  const { id } = last.members.find(({ id }) => id !== server.people.byName(emailOf('employee'))!.id)!
  server.chat.write(last, server.people.all.get(id)!, { content: 'Qui a vu mes gants ?' })
  const notice = page.getByText('Une nouvelle version de Quorvel est disponible')
  await expect(notice).toBeVisible()
  await expect(rows.last()).toContainText('Qui a vu mes gants ?')
  expect(await aim.boundingBox()).toEqual(place)
  expect(await names.allTextContents()).toEqual(before)

  await lift()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(before[2])
  // It hides neither the latest message nor what somebody writes.
  expect((await notice.boundingBox())!.y).toBeLessThan(100)
  await page.goBack()
  await expect(names.last()).not.toHaveText(before.at(-1)!)
})

test('a press right after the conversations have moved opens the one that lay under a resting mouse', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/channels')
  const rows = page.locator('.channel-list [data-record]')
  await rows.first().waitFor()
  await settle(page)
  const before = await rows.locator('.name').allTextContents()
  const last = Number(await rows.last().getAttribute('data-record'))
  await rows.nth(2).hover()
  // However slow this machine is, the press comes at once.
  await page.evaluate(() => {
    const now = performance.now()
    performance.now = () => now
  })

  const channel = server.chat.channels.get(last)!
  const { id } = channel.members.find(({ id }) => id !== server.people.byName(emailOf('employee'))!.id)!
  server.chat.write(channel, server.people.all.get(id)!, { content: 'Qui a vu mes gants ?' })
  await expect(rows.last()).not.toHaveAttribute('data-record', `${last}`)
  await page.mouse.down()
  await page.waitForTimeout(80)
  await page.mouse.up()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(before[2])
})
