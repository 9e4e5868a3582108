/*
 * Runs one journey under two combinations of server and browser time zones, with the reader in
 * Tokyo both times. Ages of new entries must come out right, and event hours must stay as stored.
 * TZ belongs to the whole process, so each group sets it before its test and puts it back
 * afterwards.
 */
import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, goWithin, test } from './fixtures'

const zone = process.env.TZ
const readers = 'Asia/Tokyo'

for (const { when, platform, city, timezoneId } of [
  { when: 'wherever the server and the browser stand', platform: 'UTC', city: 'UTC', timezoneId: readers },
  { when: 'on a page that has been on a flight', platform: zone, city: 'Paris', timezoneId: undefined },
])
  test.describe(when, () => {
    test.beforeAll(() => void (process.env.TZ = platform))
    test.afterAll(() => void (process.env.TZ = zone))
    // Playwright wants a destructured first argument even when no fixture is used.
    test.use({ timezoneId: async ({}, use) => use(timezoneId) })

    test('times are right', async ({ open, server }) => {
      const page = await open('employee', '/posts')
      await page.getByRole('article').first().waitFor()
      const device = await page.context().newCDPSession(page)
      // Changes the zone under a page that is already loaded, which a context option cannot do.
      if (!timezoneId) await device.send('Emulation.setTimezoneOverride', { timezoneId: readers })

      const { id: userId } = server.people.byName(emailOf('manager'))!
      const workspaceId = demoWorkspaces.news
      const event = { title: 'Marché', dateStart: '2027-06-28 14:00:00', dateEnd: '2027-06-28 18:00:00' }
      const post = server.posts.add({ workspaceId, userId, content: '<p>Marché</p>', event } as never)
      await goWithin(page, `/posts/category/1/workspace/${workspaceId}/post/${post.id}`)
      const card = page.getByRole('article').filter({ hasText: 'Marché' })
      await expect(card.getByRole('time').first()).toHaveText("à l'instant")
      // Converted for the reader, 14:00 would become 21:00 from Paris or 23:00 from UTC.
      await expect(card).toContainText(`de 14:00 à 18:00 (${city})`)
      await card.getByRole('button', { name: 'Écrire un commentaire' }).click()
      await page.keyboard.type('Merci')
      await card.getByRole('button', { name: 'Envoyer' }).click()
      await expect(card.getByRole('listitem').filter({ hasText: 'Merci' }).getByRole('time')).toHaveText("à l'instant")
    })
  })
