import { expect, test } from './fixtures'
import { habitNames } from './habits'

for (const habit of habitNames)
  test.describe(`from a server with the habit "${habit}"`, () => {
    test.use({ habit })

    test('posts, campaigns and conversations show', async ({ open }) => {
      const page = await open('employee')
      const faults: Error[] = []
      page.on('pageerror', (fault) => faults.push(fault))
      await expect(page.getByRole('article').nth(2)).toBeVisible()
      for (const [path, entry] of [
        ['/campaigns', page.getByRole('article')],
        ['/chat', page.getByRole('main').getByRole('link')],
      ] as const) {
        await page.goto(path)
        await expect(entry.first()).toBeVisible()
      }
      expect(faults).toEqual([])
    })
  })
