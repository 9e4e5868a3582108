/*
 * Checks how a page's title, actions and back arrow reach the top bar of phones and the window's
 * title. Each page runs in an effect scope, whose end stands for leaving the page. The tests
 * change a reactive page, wait a tick for the watchers and then read the shared bar.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { WindowTitle } from '@/core/shell/windowTitle'
import { usePageBar, type PageAction } from './pageBar'

// The bar is shared by all tests, so buttons left by one would be counted in the next.
beforeEach(() => Top.removeAllButtons())

/**
 * Returns the function that leaves the page again.
 */
function open(page: Parameters<typeof usePageBar>[0]) {
  const scope = effectScope()
  scope.run(() => usePageBar(page))
  return () => scope.stop()
}

test('the bar of phones shows the main action, and the others behind one button', async () => {
  const run = vi.fn()
  const toAction = (label: string, isMain = false): PageAction => ({ label, isMain, run: () => run(label) })
  const page = reactive({ title: 'Annuaire', actions: [toAction('Exporter')] })
  const close = open(page)
  // The main action comes last here, yet it must take the first place in the bar.
  page.actions = [toAction('Exporter'), toAction('Trier'), toAction('Créer', true)]
  await nextTick()

  const [main, others, ...rest] = Top.getActionButtons()
  // An empty rest proves that there are two buttons, however many actions the page has.
  expect([main.text, rest]).toEqual(['Créer', []])
  // Keeps the sheet from opening and records what it would have shown.
  const sheet = vi.spyOn(Alert, 'showActionSheet').mockImplementation(() => {})
  Top.actionButtonClicked(others)
  const buttons = sheet.mock.calls[0][0].buttons!
  expect(buttons.map(({ label }) => label)).toEqual(['Exporter', 'Trier'])
  buttons[1].callback!()
  expect(run).toHaveBeenCalledExactlyOnceWith('Trier')

  close()
  expect(Top.getActionButtons()).toEqual([])
})

test('what opens above a page keeps its own title, and the page follows only its own', async () => {
  const page = reactive({ title: 'Annuaire' })
  const close = open(page)
  const getTitles = () => [Top.getTitle().text, document.title.split(' · ')[0]]
  Top.setTitle('Raccourcis')
  // An update of the window's title by something else must not bring the page's title back.
  WindowTitle.setUnreadMessages(0)
  await nextTick()
  expect(getTitles()).toEqual(['Raccourcis', 'Raccourcis'])
  page.title = 'Magasins'
  await nextTick()
  expect(getTitles()).toEqual(['Magasins', 'Magasins'])
  close()
})

test('whoever comes back to a page finds its arrow leading where it led before', () => {
  Object.assign(Route, { name: 'auth.profile', previous: { name: 'auth.directory.list', params: {} } })
  const options = { fallbackState: 'auth.posts.feed' }
  // Opened and left at once: this first visit settles where the arrow leads.
  open({ back: options })()
  // The person now comes from a chat, but the arrow must lead neither there nor to the fallback.
  Route.previous = { name: 'auth.chat.channel', params: { id: 3 } }
  open({ back: options })
  expect(Top.backButton).toMatchObject({ targetState: 'auth.directory.list' })
})
