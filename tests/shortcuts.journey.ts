/*
 * Walks through the shortcuts and the left column of the posts page in a real browser. The first
 * test writes shortcut widgets straight into the running server's store, then presses them on a
 * phone and checks the address, dialog or refusal that follows. Its steps share one page, so each
 * has to leave the shortcuts within reach of the next. The second test moves through the column
 * mostly by keyboard, where focus, count and scroll position carry over from step to step.
 */
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { StoredWidget } from '../server/records/widgets'
import { expect, phone, test } from './fixtures'

/** Puts shortcuts at the top of the phone's springboard. */
function offer({ store }: RunningServer, shortcuts: Record<string, Record<string, unknown>>) {
  const widgets = store.collection<StoredWidget>('widgets')
  // An existing shortcut lends the new ones its remaining properties. The demo data must contain
  // one at position 3: without it the spread below would add nothing, and the records would lack
  // their type and position.
  const model = widgets.find(({ type, position }) => type === 'shortcut' && position === 3)!
  Object.entries(shortcuts).forEach(([title, settings], index) => {
    // A widget keeps its settings as a list of pairs, so 'Les sondages' becomes three entries,
    // with the keys title, shortcutType and campaignType.
    const fields = Object.entries({ title, ...settings }).map(([key, value]) => ({ key, value }))
    // The model's id must not be carried over, or the copies would share it. Orders run from -100
    // for the first shortcut to -91 for the tenth, which keeps them as listed and before widgets
    // with a higher order.
    widgets.insert({ ...model, id: undefined, order: index - 100, fields })
  })
}
const place = (value: number) => [{ value, name: '' }]

test('each kind of shortcut leads where it says, and one that can’t says so', async ({ open, server }) => {
  const tag = server.posts.tags.find(({ name }) => name === 'Sécurité')!
  const { news, garden, committee } = demoWorkspaces
  const post = server.posts.all.find(({ workspaceId }) => workspaceId === garden)!
  const link = `${server.url}/posts/category/3/workspace/${garden}/post/${post.id}`
  offer(server, {
    'Un flux': { shortcutType: 'toFeed', feed: place(garden), displayMode: 'posts' },
    'Deux flux': { shortcutType: 'toFeed', feed: [...place(news), ...place(garden)] },
    'Fermé à moi': { shortcutType: 'toFeed', feed: place(committee) },
    'Une catégorie en tuiles': { shortcutType: 'toCategory', category: place(2), displayMode: 'tile' },
    'Un tag': { shortcutType: 'toSharedTag', tag: place(tag.id) },
    'Les sondages': { shortcutType: 'toCampaignType', campaignType: 'survey' },
    'Mes missions d’abord': { shortcutType: 'toMissions' },
    'Les abonnements': { shortcutType: 'toSubscriptionManagement', subscriptionTarget: 'all-opened' },
    'Une actualité': { shortcutType: 'toLink', link, linkTarget: '_popup', popupTitle: 'À lire' },
    'Sans lien': { shortcutType: 'toLink' },
  })
  const page = await open('employee', '/posts', phone)
  const panel = page.getByRole('region', { name: 'Raccourcis', exact: true })
  // The panel is opened just when it is closed, because some shortcuts hide it and others leave it
  // as it is.
  const press = async (name: string) => {
    if (!(await panel.isVisible()))
      await page.getByRole('navigation').getByRole('button', { name: 'Raccourcis' }).click()
    await panel.getByRole('button', { name, exact: true }).click()
  }
  const close = () => page.keyboard.press('Escape')

  for (const [name, address] of [
    ['Un flux', new RegExp(`workspace/${garden}`)],
    ['Une catégorie en tuiles', /category\/2/],
    ['Un tag', new RegExp(`tag/${tag.id}`)],
    ['Les sondages', /campaigns\/survey\/running/],
    ['Les abonnements', /subscriptions.*all-opened/],
  ] as const) {
    await press(name)
    await expect(page).toHaveURL(address)
    // The check in `press` looks once and doesn't wait. Without this line, the next round could
    // take a panel that is still closing for an open one.
    await expect(panel).toBeHidden()
  }

  // With two feeds there is no single target, so a dialog asks which one is meant.
  await press('Deux flux')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Actualités Orival/ })
    .click()
  await expect(page).toHaveURL(new RegExp(`workspace/${news}`))
  await expect(panel).toBeHidden()
  // A feed closed to the employee and a link without an address end in the same message. Its modal
  // has to go before the next shortcut can be pressed.
  for (const name of ['Fermé à moi', 'Sans lien']) {
    await press(name)
    await expect(page.getByText("Vous n'avez pas accès à ce contenu.")).toBeVisible()
    await page.locator('[aria-modal]').getByRole('button', { name: 'Fermer' }).click()
  }
  await press('Une actualité')
  await expect(page.getByRole('dialog', { name: 'À lire' })).toBeVisible()
  await close()
  await press('Mes missions d’abord')
  await expect(page.getByRole('dialog', { name: /missions/i })).toBeVisible()
})

test('beside the posts, places and shortcuts lead on by keyboard, and what was read stays read', async ({ open }) => {
  const page = await open('employee', '/posts')
  const places = page.getByRole('complementary', { name: 'Colonne de gauche' })
  const place = places.getByRole('button', { name: /Décoration et maison/ })
  const tree = page.getByRole('dialog', { name: 'Choisissez votre data feed' })
  const opener = places.getByRole('button', { name: 'Filtrer par lieu' })
  await expect(place).toContainText('2')
  // Without this link, one couldn't get past the endless posts by keyboard.
  await page.getByRole('link', { name: 'Colonne de gauche' }).press('Enter')
  // One Tab after the skip link has to land on something visible inside the column.
  await page.keyboard.press('Tab')
  await expect(places.locator(':focus')).toBeVisible()
  await place.click()
  await expect(places.getByRole('link', { name: 'Décoration et maison' })).toBeVisible()
  await opener.press('Enter')
  await expect(tree.getByText('Décoration et maison')).toBeVisible()
  // Opening the place has used up its count of 2, and the new column must not bring it back.
  await expect(place).not.toContainText('2')
  await page.keyboard.press('Escape')
  await expect(tree).toHaveCount(0)
  await expect(opener).toBeFocused()

  await opener.press('Enter')
  // Focus starts inside the tree, so one Tab and Enter choose an entry without the mouse.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  // The ending keeps category 10 or 12 from passing for category 1.
  await expect(page).toHaveURL(/category\/1(\?|$)/)
  await expect(tree).toHaveCount(0)

  // The row shows the name of its target, but not the kind.
  await places.getByRole('button', { name: 'Les procédures' }).click()
  await expect(page).toHaveURL(/folders\/category\/\d+\/workspace/)
  // The column is created anew, but keeps its scroll position.
  await expect(places.getByRole('link', { name: 'Fiches et procédures' })).toBeVisible()
  await expect(places.getByRole('button', { name: /Actualités Orival/ })).not.toBeInViewport()
})
