/*
 * Fills the tree of categories and data feeds, then measures how fast it opens next to a bare
 * page, how smoothly a dragged row follows the pointer, and what a key costs in the editor of a
 * long form. The tree and the form are added before the window opens, and the form's id is kept
 * for the address at the end. One page serves all the steps, with one metrics session from
 * `follow`.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { amount, getLateShare, measureKeys, measureWork, turns, type Tell } from './measures'
import { compareOpenings } from './openings'
import { follow, openWindow } from './pages'
import type { Bench } from './server'
import { addLongForm } from './writing'

const tree = {
  button: 'nav a',
  label: 'Catégories et flux',
  panel: '.branches',
  entry: '.category',
  waiting: '.placeholder',
}

/** As large as in a big company. */
export function addTree({ workspaces: { all, categories } }: RunningServer) {
  const known = all.all()
  const [{ id: _category, ...category }] = categories.all()
  // Records that are already there count towards the total: with 8 categories and an amount of 60,
  // 52 copies are added, the first named Catégorie 9.
  for (let position = categories.size; position < amount(60); position++)
    categories.insert({ ...category, parentId: null, name: `Catégorie ${position + 1}`, position })
  const ids = categories.all().map(({ id }) => id)
  for (let index = all.size; index < amount(600); index++) {
    const { id: _id, ...workspace } = known[index % known.length]
    const categoryId = ids[index % ids.length]
    all.insert({ ...workspace, name: `Data feed ${index + 1}`, categoryId, position: index } as typeof workspace)
  }
}

/** Drags a row up and down the screen, or only moves the pointer over it. Returns how long each frame took. */
async function measureMoves(page: Page, row: string, isDragged: boolean) {
  // The child combinators keep a category from matching because of a workspace nested deeper in
  // it. The fourth match is taken, so there must be at least four such rows.
  const handle = page.locator(`li:has(> .content > ${row}) > .handle`).nth(3)
  await handle.scrollIntoViewIfNeeded()
  const { x, y, height } = (await handle.boundingBox())!
  await page.mouse.move(x + 10, y + height / 2)
  if (isDragged) await page.mouse.down()
  await page.mouse.move(x + 10, y + height, { steps: 5 })
  // The recorder isn't awaited, so `evaluate` returns while it goes on noting frames. Each call
  // puts a new array on the window, and the gesture before keeps its own.
  await page.evaluate(() => {
    const frames: number[] = []
    Object.assign(window, { frames })
    void (async () => {
      for (let last = performance.now(); ;) {
        const now = await new Promise<number>(requestAnimationFrame)
        frames.push(now - last)
        last = now
      }
    })()
  })
  for (const target of [y + 250, y - 100, y + 250, y]) await page.mouse.move(x + 10, target, { steps: turns(60) })
  // The first entry runs from some moment within a frame, not from one frame to the next, so it is
  // left out. Reading comes before the release, so the drop isn't among the frames.
  const frames = await page.evaluate(() => (window as unknown as { frames: number[] }).frames.slice(1))
  await page.mouse.up()
  return frames
}

/** The tree of categories and workspaces, and the editor of their forms. */
export async function benchDataFeeds({ browser, server, setBarePage }: Bench, tell: Tell) {
  addTree(server)
  const formId = addLongForm(server, 80)
  const page = await openWindow(browser, server, 'admin')
  const { client, bare, entries } = await compareOpenings(page, `${server.url}/admin/triggers`, tree, setBarePage)
  tell(`The tree opens with ${entries} categories`, client, bare, ' ms')

  const measured = await follow(page, 'threadTicks')
  for (const name of await page.locator('.category .name').all()) await name.click()
  for (const [row, label] of [
    ['.workspace', 'a data feed'],
    ['.category', 'a category'],
  ]) {
    // Moving the pointer without dragging shows how busy the machine is.
    const still = await measureMoves(page, row, false)
    let dragged: number[] = []
    // `measureWork` returns only the work, so the frames come out through `dragged`.
    const drag = async () => void (dragged = await measureMoves(page, row, true))
    const work = await measureWork(measured, drag)
    tell(`  late frames while ${label} is dragged`, getLateShare(dragged), getLateShare(still), ' %')
    // The work covers the whole gesture, press and drop included: 900 ms over 450 frames make 2
    // ms.
    tell('  work for each frame', work / dragged.length, undefined, ' ms')
    tell('  the longest', Math.max(...dragged), Math.max(...still), ' ms')
  }

  await page.goto(`${server.url}/admin/forms/edit/${formId}`)
  await page.getByRole('button', { name: 'Modifier Question 40' }).click()
  await page.getByLabel('Libellé du champ (à la soumission)').focus()
  tell('A key in the editor of a form of 80 fields', await measureKeys(measured), undefined, ' ms')
  await page.context().close()
}
