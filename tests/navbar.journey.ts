/*
 * These browser journeys drive the navigation bar in its wide and phone forms, and as a bar
 * composed from widget records. `open` gives a page for a role, a path and, where passed, a window
 * size, while `server` lets a test write flags and records straight into the stores. The tests of
 * composed bars set their flag and first records before they open a page, and a later change to
 * the records is followed by a click or a reload. Layout is judged by boxes and scroll widths
 * measured in the page, so these tests depend on real rendering and on elements having appeared
 * before they are measured.
 */
import type { Locator } from '@playwright/test'
import { desktop, emailOf, expect, phone, settle, test, type Who } from './fixtures'

const people: Who[] = ['employee', 'manager', 'admin', 'external']

// Each role becomes a test of its own, so a failure names the role. Both window sizes run one
// after the other inside it, each with a newly opened page.
for (const who of people)
  test(`the bars of ${who} fit a desktop and a phone`, async ({ open }) => {
    for (const viewport of [desktop, phone]) {
      const page = await open(who, '/posts', viewport)
      const bar = page.getByRole('navigation', { name: 'Navigation principale' })
      await expect(bar.getByRole('link', { name: 'actualités' })).toHaveAttribute('aria-current', 'page')
      await expect(bar.getByRole('button', { name: 'Notifications' })).toBeVisible()

      // `boundingBox` gives null for an element that is not visible, so the `!` relies on the
      // visibility check just above.
      const { y, height } = (await bar.boundingBox())!
      // The lower edge must meet the window's edge exactly: a bar at y 740 with height 60 passes
      // in a window 800 high. The comparison with `phone` below is by identity, which holds
      // because the loop runs over the imported objects themselves.
      const isAtBottom = y + height === viewport.height
      expect(isAtBottom).toBe(viewport === phone)
      // Also in the narrowest window that still has the wide bar.
      for (const width of viewport === desktop ? [600, viewport.width] : [viewport.width]) {
        // `width` comes after the spread, or the viewport's own width would win. The desktop list
        // ends with the full width, so the steps after this loop run in the wide window again.
        await page.setViewportSize({ ...viewport, width })
        // `innerWidth` counts a vertical scroll bar and `scrollWidth` does not, so the difference
        // can be negative. Only a value above zero means that the page scrolls sideways.
        const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)
        expect(overflow).toBeLessThanOrEqual(0)
      }

      // Also with the largest letters.
      if (viewport === phone) await page.addStyleTag({ content: 'html { font-size: 24px }' })
      // A list that scrolls inside the bar would not widen the document, so the check on the page
      // above cannot notice it. On a phone the large letters stay on for the menu steps below as
      // well.
      expect(await bar.getByRole('list').evaluate((list) => list.scrollWidth - list.clientWidth)).toBeLessThanOrEqual(0)

      await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
      const isAdmin = await page.getByText('Administration').count()
      if (who !== 'admin') expect(isAdmin).toBe(0)
      if (viewport !== phone) continue
      // The bar has no space for these entries, so they are in the menu.
      const blog = page.getByRole('button', { name: 'Blog', exact: true })
      // Waiting for this entry first means the menu is filled when the next check may expect zero
      // buttons. A count of zero would also pass on a menu that has not been drawn yet.
      await expect(blog).toBeVisible()
      const isModerator = who === 'manager' || who === 'admin'
      await expect(page.getByRole('button', { name: 'Modération' })).toHaveCount(isModerator ? 1 : 0)
      await blog.click()
      await expect(page).toHaveURL(/\/blog$/)
    }
  })

test('the menus work by keyboard, and the content is one key away', async ({ open }) => {
  const page = await open('employee', '/posts')
  const menu = page.getByRole('button', { name: 'Ouvrir mon menu' })
  // Key presses do not wait for an element as a click does, so the page has to be drawn before the
  // first Tab.
  await expect(menu).toBeVisible()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('main', { name: 'Toutes les actualités' })).toBeFocused()

  await menu.focus()
  await page.keyboard.press('ArrowDown')
  await expect(menu).toHaveAttribute('aria-expanded', 'true')
  await page.keyboard.press('End')
  // End has to land on the last entry, so this also fixes signing out as the end of the menu.
  await expect(page.getByRole('button', { name: 'Déconnexion' })).toBeFocused()
  await page.keyboard.press('Escape')
  // Focus has to return to the button that opened the menu, or a keyboard user would lose their
  // place in the page.
  await expect(menu).toBeFocused()
  await expect(menu).toHaveAttribute('aria-expanded', 'false')
})

test('a long number stays whole beside the entry of the open page', async ({ open, server }) => {
  const { id } = server.people.byName(emailOf('employee'))!
  // One existing notice serves as the template, so the employee must have at least one. Its id is
  // taken out so that the 1200 copies do not all carry the same one.
  const { id: _id, ...notice } = server.notices.of(id)[0]
  for (let count = 0; count < 1200; count++) server.notices.all.insert({ ...notice, read: false })
  const page = await open('employee', '/channels')
  const badge = page.getByRole('button', { name: 'Notifications' }).locator('.badge')
  // Any number from 1000 to 1999 passes, because the employee may have unread notices besides the
  // 1200 added here. A shortened text such as 999+ fails.
  await expect(badge).toHaveText(/^1\d{3}$/)
  await expect(page.getByRole('button', { name: 'Discussions' })).toHaveAttribute('aria-current', 'page')
  // This asks the browser what is on top just inside the right edge, at half height. A badge with
  // right 100, top 10 and height 16 is tested at (96, 18); if a neighbour covers that point or a
  // parent clips it, another element is returned.
  const isWhole = (element: Element) => {
    const { right, top, height } = element.getBoundingClientRect()
    return document.elementFromPoint(right - 4, top + height / 2) === element
  }
  expect(await badge.evaluate(isWhole)).toBe(true)
})

test('a menu opened while the next page is on its way stays open there', async ({ open }) => {
  const page = await open('employee', '/posts')
  const menu = page.getByRole('button', { name: 'Ouvrir mon menu' })
  let arrive = () => {}
  // The function given to a promise runs at once, so `arrive` already holds the resolver when the
  // next line starts. The empty function before it only gives the variable a value of the right
  // type.
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  await expect(menu).toBeVisible()
  await settle(page)
  // From here on each request waits for `arrive` and then goes on unchanged. The gate is set only
  // after the first page has settled, so that it holds back the next page and not this one.
  await page.route('**/*', (route) => arrival.then(() => route.continue()))
  await page.getByRole('link', { name: 'Blog' }).click()
  await menu.click()
  // The address must still be the old one, which shows that the menu was opened before the next
  // page arrived. Without this check the test could pass without meeting its case.
  await expect(page).toHaveURL(/posts/)
  arrive()
  await expect(page).toHaveURL(/blog/)
  await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toBeVisible()
  await expect(menu).toHaveAttribute('aria-expanded', 'true')
  // Closing it by key shows that the menu still responds on the new page, and that `aria-expanded`
  // is not just a leftover.
  await page.keyboard.press('Escape')
  await expect(menu).toHaveAttribute('aria-expanded', 'false')
})

/** An entry of a composed bar. */
const link = (id: number, value: string, title: string) => ({
  id,
  page: 'navbar',
  position: 2,
  order: id,
  type: 'link',
  fields: [
    { key: 'title', value: title },
    { key: 'link', value: [{ name: title, value }] },
  ] as object[],
  styling: [],
  organizational_units: [],
  excluded_organizational_units: [],
})

test('an entry that an administrator moves past another one to the same page stands there once', async ({
  open,
  server,
}) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const widgets = server.store.collection<ReturnType<typeof link>>('widgets')
  // The entries already in this place go first, because the list of labels below is compared
  // whole.
  widgets.removeWhere(({ page, position }) => page === 'navbar' && position === 2)
  const places = ['auth.homepage', 'auth.notifications', 'auth.posts.feed', 'auth.ranking']
  // Indexes 0 to 3 give ids 901 to 904, and `link` uses the id as the order too, so the entries
  // start as Lien 1 to Lien 4.
  for (const [index, place] of places.entries()) widgets.insert(link(901 + index, place, `Lien ${index + 1}`))
  const page = await open('employee', '/posts')
  const entries = page.getByRole('navigation', { name: 'Navigation principale' }).locator('.label')
  await expect(entries).toHaveText(['Lien 1', 'Lien 2', 'Lien 3', 'Lien 4'])
  // Order 1 is below 901, so Lien 4 moves to the front. Matching against an array checks number
  // and order together, so a fifth label left over from the move would fail.
  widgets.update(904, { order: 1 })
  await entries.first().click()
  await expect(entries).toHaveText(['Lien 4', 'Lien 1', 'Lien 2', 'Lien 3'])
})

test('a composed bar shows at once at the next visit, and goes with the person who signs out', async ({
  open,
  server,
}) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const widgets = server.store.collection<ReturnType<typeof link>>('widgets')
  widgets.insert(link(901, 'auth.homepage', 'À la une'))
  widgets.insert(link(902, 'auth.logout', 'Quitter'))
  // A child is itself a list of keys and values, and `children` holds one such list per child. The
  // child's type is part of its key names: `link` goes with `repeater-link-title` and
  // `repeater-link-link`.
  const child = [
    { key: 'repeaterType', value: 'link' },
    { key: 'repeater-link-title', value: 'Alertes' },
    { key: 'repeater-link-link', value: [{ name: 'Alertes', value: 'auth.notifications' }] },
  ]
  const fields = [
    { key: 'title', value: 'Mes outils' },
    { key: 'children', value: [child] },
  ]
  // `link` supplies the id, order and place here. Its type and fields are replaced, so `type` and
  // `fields` must come after the spread.
  widgets.insert({ ...link(903, '', ''), type: 'dropdown', fields })

  const page = await open('employee', '/posts')
  const home = page.getByRole('link', { name: 'À la une' })
  await expect(home).toHaveAttribute('aria-current', 'page')

  await page.getByRole('button', { name: 'Mes outils' }).click()
  await page.getByRole('button', { name: 'Alertes' }).click()
  await expect(page.getByRole('region', { name: 'Notifications' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('region', { name: 'Notifications' })).toBeHidden()

  // With this request cut off, the bar after the reload can only come from what the browser kept
  // from the first visit.
  await page.route('**/navbar/widget/user/configs*', (route) => route.abort())
  await page.reload()
  await expect(home).toBeVisible()

  await page.getByRole('button', { name: 'Quitter' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await expect(page).toHaveURL(/login/)
  // `getItem` gives null only when the key is absent. It is read after the login page has come, so
  // signing out has had time to remove it.
  expect(await page.evaluate(() => localStorage.getItem('quorvel.navbar'))).toBeNull()
})

test('a composed bar keeps its names whole: what has no room stands in a menu, with its badges', async ({
  open,
  server,
}) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const page = await open('admin', '/posts', { width: 1280, height: 800 })
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  const more = bar.getByRole('button', { name: 'Plus...' })
  await expect(bar.getByRole('link', { name: 'Administration' })).toBeVisible()
  await expect(more).toHaveCount(0)
  // `allTextContents` does not wait, so the bar must have its final shape before each call. Labels
  // hidden at the current width are left out.
  const getNames = () => bar.locator('.label:visible').allTextContents()
  const names = await getNames()

  await page.setViewportSize({ width: 600, height: 800 })
  await expect(more).toBeVisible()
  // Names of icons are for screen readers alone, and one pixel wide.
  const isCut = (label: Element) => label.clientWidth > 1 && label.scrollWidth > label.clientWidth
  // A label 80 pixels wide that holds 95 pixels of text counts as cut.
  for (const label of await bar.locator('.label:visible').all()) expect(await label.evaluate(isCut)).toBe(false)
  await more.click()
  // With the menu open, its labels stand in the bar too, so the list must equal that of the wide
  // window, in the same order and with nothing lost or doubled. The menu's own button is left out
  // because the wide bar has none.
  expect((await getNames()).filter((name) => name !== 'Plus...')).toEqual(names)
  await bar.getByRole('link', { name: 'Administration' }).click()
  await expect(page).toHaveURL(/\/admin/)

  // The narrower the bar, the more stands there.
  await page.setViewportSize({ width: 1280, height: 800 })
  const widgets = server.store.collection<{ id: number; page: string; position: number }>('widgets')
  // An existing entry lends its page and position to the new ones. Their `id: undefined` has to
  // follow the spread, or they would carry its id.
  const [first] = widgets.filter((widget) => widget.page === 'navbar' && widget.position === 2)
  for (const value of ['Espace ressources de nos magasins', 'Nos engagements pour le climat', 'La vie des équipes'])
    widgets.insert({ ...first, id: undefined, order: -1, fields: [{ key: 'title', value }] } as never)
  await page.reload()
  await expect(more).toContainText('2') // a conversation and a notification
})

test('a menu of a composed bar stays within the window, whatever its alignment', async ({ open, server }) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const widgets = server.store.collection<{ id: number; page: string; position: number }>('widgets')
  const [first] = widgets.filter((widget) => widget.page === 'navbar' && widget.position === 2)
  const row = [
    { key: 'repeaterType', value: 'externalLink' },
    { key: 'repeater-externalLink-title', value: 'Le site de nos magasins' },
  ]
  function addMenu(title: string, order: number, position: string) {
    const fields = [
      { key: 'title', value: title },
      { key: 'children', value: [row] },
    ]
    // This `position` is the menu's alignment, kept among the styles. The numeric `position`
    // copied from `first` is the place of the entry's bar.
    const styling = [{ key: 'position', value: position }]
    widgets.insert({ ...first, id: undefined, type: 'dropdown', order, fields, styling } as never)
  }
  addMenu('Outils', -1, 'right')
  addMenu('Liens', 3, 'left')
  const page = await open('employee', '/posts', { width: 600, height: 800 })
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  const menu = bar.locator('.menu')
  for (const name of ['Outils', 'Plus...', 'Liens']) {
    // This closes the menu of the round before. Two open menus would both match `.menu`, and
    // `boundingBox` accepts only one match.
    await page.keyboard.press('Escape')
    await bar.getByRole('button', { name }).click()
    const { x, width } = (await menu.boundingBox())!
    expect(x, name).toBeGreaterThanOrEqual(0)
    expect(x + width, name).toBeLessThanOrEqual(600)
  }

  // An entry that comes late moves the open menu.
  await menu.evaluate((list) => {
    const entry = document.createElement('li')
    // The new item neither grows nor shrinks, so it takes 60 pixels ahead of the open menu's entry
    // and pushes that entry along.
    entry.style.flex = '0 0 60px'
    list.closest('.item')!.before(entry)
  })
  await expect.poll(() => menu.evaluate((list) => list.getBoundingClientRect().right)).toBeLessThanOrEqual(600)
})

test('on a phone, a composed bar shows its entries whole, and its preview shows the same', async ({ open, server }) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const widgets = server.store.collection<{ id: number; page: string; position: number; fields: object[] }>('widgets')
  // The target sits deep inside the list of fields, so the record is searched as text.
  const chat = widgets.find(({ fields }) => JSON.stringify(fields).includes('auth.chat.channels'))!
  const title = 'Mes discussions en cours'
  // The first field is taken to be the title and is replaced; the others, with the target, stay.
  widgets.update(chat.id, { fields: [{ key: 'title', value: title }, ...chat.fields.slice(1)] })

  /** What is cut, broken or missing. */
  const findFaults = (bar: Element) => {
    const { top, bottom } = bar.getBoundingClientRect()
    const isWithin = (part: Element) => {
      const box = part.getBoundingClientRect()
      return box.top >= top && box.bottom <= bottom
    }
    // A word broken over two lines gets a box around both: with lines of 16 pixels that is 32,
    // above the limit of 20.
    const isWhole = (text: Node, start: number, length: number) => {
      const range = document.createRange()
      range.setStart(text, start)
      range.setEnd(text, start + length)
      return range.getBoundingClientRect().height < 20 // on one line
    }
    return [...bar.querySelectorAll('li')].flatMap((entry) => {
      const label = entry.querySelector('.label')!.firstChild!
      // The offsets count within the label's text node. In 'Mes discussions en cours' the second
      // word starts at 4 and has 11 letters, so its range runs from 4 to 15.
      const words = [...label.textContent!.matchAll(/\S+/g)]
      const broken = words.filter(({ index, 0: word }) => !isWhole(label, index, word.length)).map(([word]) => word)
      const parts = [...entry.querySelectorAll('.label, .badge, i')]
      // Broken words are listed one by one. The whole label is added when its icon is missing or
      // hidden, or when a part stands out above or below the bar.
      return [
        ...broken,
        ...(entry.querySelector('i')?.checkVisibility() && parts.every(isWithin) ? [] : [label.textContent]),
      ]
    })
  }
  const page = await open('employee', '/posts', phone)
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  // A bar without entries would give no faults either, so the renamed entry is awaited before
  // measuring.
  await expect(bar.getByText(title)).toBeAttached()
  await expect.poll(() => bar.evaluate(findFaults)).toEqual([]) // once its pictures and letters have come

  // What has no room comes as a sheet: nothing hides beyond the edge.
  const getNames = async (place: Locator) =>
    (await place.allTextContents()).map((name) => name.replace(/\s+/g, ' ').trim()).filter((name) => name !== 'Plus...')
  const names = await getNames(bar.locator('.label'))
  await page.setViewportSize({ width: 320, height: 640 })
  await bar.getByRole('button', { name: 'Plus...' }).click()
  expect(await bar.evaluate(findFaults)).toEqual([])
  const sheet = page.getByRole('dialog', { name: 'Plus...' })
  const choices = sheet.locator('button').filter({ hasNotText: 'Annuler' })
  // An empty sheet would make the comparison below say nothing about it.
  await expect(choices).not.toHaveCount(0)
  const all = [...(await getNames(bar.locator('.label'))), ...(await getNames(choices))]
  expect(all).toEqual(expect.arrayContaining([...names, 'Notifications']))
  // Both widths are rounded to whole pixels, so a difference of one is let through.
  expect(await bar.locator('.strip').evaluate((strip) => strip.scrollWidth - strip.clientWidth)).toBeLessThanOrEqual(1)

  const admin = await open('admin', '/admin/navbar-widgets/2?tab=preview')
  const preview = admin.getByRole('main').getByRole('navigation', { name: 'Navigation principale' }).last()
  await expect(preview.getByText(title)).toBeAttached()
  // `findFaults` measures against the box of the bar it is given, so it works unchanged for a
  // preview in the middle of a page.
  await expect.poll(() => preview.evaluate(findFaults)).toEqual([])
})
