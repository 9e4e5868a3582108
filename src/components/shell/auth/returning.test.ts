/*
 * Checks with a real router and a mounted view that a filter gets the focus back after its own
 * change has redrawn the screen.
 */
import { createApp, defineComponent, h } from 'vue'
import { expect, it } from 'vitest'
import { announceFirstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { go } from '@/core/router/router'
import { RouterView } from '@/core/router/RouterView'
import { registerStates } from '@/core/router/states'
import { restoreView } from './returning'

/** Drawing takes a few turns, however busy the machine is. */
const settle = async () => {
  for (let turn = 0; turn < 5; turn++) await wait(0)
}

it('leads the keyboard back to the filter that has loaded the page anew, and to no other button', async () => {
  // Vue writes a false aria-pressed as "false" instead of leaving it out, so the selector below
  // finds the second button.
  const screen = defineComponent(() => () => [
    h('button', 'Exporter'),
    h('button', { 'aria-pressed': false }, 'Réservé'),
    h('select', { 'aria-label': 'Semaine' }),
  ])
  announceFirstScreen()
  registerStates([{ name: 'slots', url: '/slots?status', component: async () => ({ default: screen }) }])
  const content = document.body.appendChild(document.createElement('main'))
  // The hook in returning.ts looks for #content when it notes what had the focus.
  content.id = 'content'
  createApp(RouterView).mount(content)
  await go('slots')

  const found = []
  for (const tag of ['select', '[aria-pressed]', 'button']) {
    // Looked up anew in each round, because the round before has replaced the elements.
    const control = content.querySelector<HTMLElement>(tag)!
    control.focus()
    await go('slots', { status: tag })
    await settle()
    // Without a new element, the focus would simply have stayed and proved nothing.
    expect(control.isConnected).toBe(false)
    restoreView(content)
    // The select has no text, so its label stands in for it.
    found.push(document.activeElement!.textContent || document.activeElement!.ariaLabel)
  }
  expect(found).toEqual(['Semaine', 'Réservé', expect.stringContaining('Exporter')])
})
