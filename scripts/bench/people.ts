/*
 * Times what an administrator does with users, on a server filled with made-up data. Some
 * functions fill the server, helpers press or type inside the page and read its clock, and the
 * last function runs them in a fixed order and tells the results. The order matters: the added
 * data feeds are gone before the 20,000 people come, and the bare page can only be drawn once the
 * list is open.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { amount, getLateShare, measureFrames, median, pause, turns, type Tell } from './measures'
import { readDrawing, toBarePage } from './openings'
import { openWindow } from './pages'
import type { Bench } from './server'

const rounds = 9

/**
 * 14 first names and 13 last names share no factor, so a pair comes back only after 182 people.
 * The searches in benchPeople type parts of these names, as jacqu for Jacquet, so change both
 * together.
 */
const firstNames = 'Amina Basile Clémence Driss Elsa Farid Gaëlle Henri Ilona Joseph Katia Léon Maëlle Noé'.split(' ')
const lastNames = 'Aubert Bonnet Colin Dumas Evrard Fabre Girard Hamel Imbert Jacquet Kahn Legrand Marchal'.split(' ')

/** A company of 20,000 people and 2,000 levels, each level with at least one person. */
export function addPeople({ people, organisation }: RunningServer) {
  const levels = Array.from({ length: amount(2000) }, (_, index) =>
    organisation.levels.insert({ name: `Équipe ${index + 1}`, index: 1 + (index % 4) }),
  )
  for (let index = 0; index < amount(20_000); index++) {
    const first_name = firstNames[index % firstNames.length]
    // The second half changes every 200 people: person 5 is Fabre-Aubert and person 200 is
    // Fabre-Bonnet, as 200 % 13 is 5 and 200 / 200 is 1.
    const last_name = `${lastNames[index % lastNames.length]}-${lastNames[Math.floor(index / 200) % lastNames.length]}`
    const email = `personne${index}@orival.test`
    const roles = ['ROLE_INTERNAL']
    people.add({
      first_name,
      last_name,
      email,
      roles,
      employee: { id: 1e6 + index, levels: [levels[index % levels.length]] },
    })
  }
}

/** From the press to the frame with other rows than before. */
const measurePress = (page: Page, button: string) =>
  page.evaluate(async (button) => {
    // Undefined while no list is there, so a press on another screen ends with the first rows that
    // have text, and a press within the list ends when the text differs. There is no time limit:
    // the button has to change the rows.
    const getRows = () => document.querySelector('.list-screen tbody')?.textContent
    const before = getRows()
    performance.clearResourceTimings()
    const pressed = performance.now()
    document.querySelector<HTMLElement>(button)!.click()
    while (!getRows() || getRows() === before) await new Promise(requestAnimationFrame)
    // A frame callback runs before its frame is painted. The timer gives the style and layout of
    // the new rows their turn first, so that they count.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - pressed
  }, button)

/** From a key to the frame in which all suggestions match the typed text. */
async function measureOffers(field: Locator, entries: string, texts: string[]) {
  const times = []
  for (const text of texts) {
    const time = await field.evaluate(
      async (input: HTMLInputElement, [entries, text]) => {
        // Words are looked for one by one, so "équipe 17" also fits "Équipe 117". An empty list
        // does not fit, or one that is cleared before the answer would end the wait.
        const fits = () => {
          const shown = [...document.querySelectorAll(entries)].map((entry) => entry.textContent!.toLowerCase())
          return shown.length > 0 && shown.every((entry) => text.split(' ').every((word) => entry.includes(word)))
        }
        const pressed = performance.now()
        // Setting the value from a script fires no event, so the client hears of it only by the
        // one sent here.
        input.value = text
        input.dispatchEvent(new Event('input', { bubbles: true }))
        while (!fits()) {
          await new Promise(requestAnimationFrame)
          if (performance.now() > pressed + 10_000) throw new Error(`Nothing that fits "${text}"`)
        }
        await new Promise((resolve) => setTimeout(resolve))
        return performance.now() - pressed
      },
      [entries, text] as const,
    )
    times.push(time)
    await pause(300)
  }
  return median(times)
}

/** As many data feeds as a large company has, in the categories that are there. */
export function addWorkspaces({ workspaces }: RunningServer, count: number) {
  const known = workspaces.all.all()
  for (let index = 0; index < count; index++) {
    const { id: _id, ...workspace } = known[index % known.length]
    workspaces.all.insert({ ...workspace, name: `Data feed ${index + 1}` })
  }
  return () => workspaces.all.removeWhere(({ name }) => /^Data feed \d+$/.test(String(name)))
}

async function openAccount(page: Page) {
  await page.getByRole('button', { name: "Modifier l'utilisateur" }).first().click()
  await page
    .getByRole('dialog')
    .getByRole('checkbox', { name: /^Abonné : / })
    .first()
    .waitFor()
}

/** What administrators do in a company of 20,000. */
export async function benchPeople({ browser, server, setBarePage }: Bench, tell: Tell) {
  const page = await openWindow(browser, server, 'admin')
  await page.addInitScript('globalThis.__name = (named) => named') // this script's compiler asks for it

  const removeWorkspaces = addWorkspaces(server, amount(300))
  await page.goto(`${server.url}/admin/users`)
  await openAccount(page)
  await pause(1000)
  const frames = await measureFrames(page, '[role=dialog] .scrollable')
  tell('Rights in 300 data feeds: frames later than 17 ms', getLateShare(frames), undefined, ' %')
  tell('  the longest', Math.max(...frames), undefined, ' ms')
  // Taken away here, so that the dialog opened again below does not hold these feeds while its
  // fields are measured.
  removeWorkspaces()

  addPeople(server)
  const menu = '.admin a[href$="/admin/users"]'
  const next = '.list-screen nav:has(.page) > :last-child'
  await page.goto(`${server.url}/admin/hide-list-users`)
  await page.locator(menu).waitFor()
  await pause(1000)
  // This time is not kept. The press brings up the list from which the bare page is then drawn.
  await measurePress(page, menu)
  await pause(500)
  setBarePage(await toBarePage(page, await readDrawing(page, '.list-screen')))
  const bare = await page.context().newPage()
  const times: Record<'opening' | 'next' | 'bare', number[]> = { opening: [], next: [], bare: [] }
  // Each round first leaves for another screen, so that the list opens anew. The client and the
  // bare page take turns, and each is brought to the front before its press, as browsers hold back
  // the frames of hidden tabs.
  for (let round = 0; round < turns(rounds); round++) {
    await page.bringToFront()
    await page.locator('.admin a[href$="/admin/hide-list-users"]').click()
    await page.locator('form.rule').waitFor()
    await pause(500)
    times.opening.push(await measurePress(page, menu))
    await pause(500)
    times.next.push(await measurePress(page, next))
    await pause(500)
    await bare.bringToFront()
    await bare.goto(`${server.url}/bare`)
    await pause(500)
    times.bare.push(await bare.evaluate(() => (window as unknown as { openPanel(): Promise<number> }).openPanel()))
  }
  await bare.close()
  tell('A page of 20,000 users opens', median(times.opening), median(times.bare), ' ms')
  tell('  the next page', median(times.next), median(times.bare), ' ms')

  await page.bringToFront()
  // In lower case, because measureOffers puts only the entries in lower case and not these texts.
  const names = ['basil', 'driss', 'ilona', 'jacqu', 'legra', 'hamel', 'imber']
  const search = page.locator('.list-screen [type=search]')
  tell('  a key in their search', await measureOffers(search, '.list-screen .account', names), undefined, ' ms')
  await openAccount(page)
  const options = '.popup [role=option]'
  const colleagues = page.getByRole('combobox', { name: "Copier les droits d'un autre utilisateur" })
  await colleagues.click()
  tell('  a key in a field for one of them', await measureOffers(colleagues, options, names), undefined, ' ms')
  await page.getByRole('button', { name: 'Ajouter des levels' }).click()
  const levels = page.getByRole('combobox', { name: 'Ajouter des levels' })
  await levels.click()
  const numbers = ['équipe 1', 'équipe 17', 'équipe 2', 'équipe 20', 'équipe 3', 'équipe 9', 'équipe']
  tell('  a key in a field for 2,000 levels', await measureOffers(levels, options, numbers), undefined, ' ms')
  await page.context().close()
}
