/*
 * Follows a part that is loaded late from its announcement to its use, each step building on the
 * one before. While it is missing, its names are offered although nothing is registered for them.
 * A failed load changes nothing, and once its state, dialog and action are in, unknown names are
 * refused.
 */
import { expect, test, vi } from 'vitest'
import { Modal } from '@/core/modal/modal'
import { hasAction, registerActions, runAction } from '@/core/navbar/actions'
import { announceOtherAreas, loadOtherAreas, otherStates } from './otherAreas'
import { go, href, match, Route, router } from './router/router'
import { hasState, registerStates } from './router/states'

const component = async () => ({ default: {} })

test('what the first page doesn’t know yet is offered, and comes when somebody needs it', async () => {
  const openTree = vi.fn()
  let isCut = true
  announceOtherAreas(async () => {
    if (isCut) throw new TypeError('Failed to fetch')
    registerActions({ openTree })
    Modal.offer([{ modalName: 'tree', component }])
    return { states: [{ name: 'auth.trees', url: '/trees/{id:int}?from', component }] }
  })
  registerStates([
    { name: 'auth', url: '', abstract: true, component },
    { name: 'auth.feed', url: '/feed', component },
    { name: otherStates, lazyStates: loadOtherAreas },
  ])
  expect([hasAction('openTree'), hasState('auth.trees'), href('auth.trees', { id: 7 })]).toEqual([true, true, ''])
  // The root, files and the server's own addresses don't belong to any screen.
  expect(['/', '/api/trees/7', '/trees.pdf'].map((path) => match({ path }))).toEqual([null, null, null])
  // Matched while only the placeholder stands for the state, but used after the load: the params
  // found now still have to lead to `auth.trees`.
  const found = match({ path: '/trees/7', search: { from: 'feed' } })!

  // `loadOtherAreas` resets its flag only after the loader has succeeded, so the areas still count
  // as missing and can be loaded below.
  await expect(loadOtherAreas()).rejects.toThrow()
  isCut = false
  Modal.open('tree')
  await runAction('openTree')
  expect(openTree).toHaveBeenCalledOnce()
  await expect.poll(() => Modal.dialogs).toMatchObject([{ modalName: 'tree', isMounted: true }])

  await go(found.state, found.params)
  expect([Route.name, Route.params]).toMatchObject(['auth.trees', { id: 7, from: 'feed' }])
  expect([href('auth.trees', { id: 8 }), match({ path: '/nowhere' })]).toEqual(['/trees/8', null])
  expect([hasAction('openSearch'), hasState('auth.nowhere')]).toEqual([false, false])
  expect(router.stateRegistry.get(otherStates)).toBeNull()
})
