/*
 * Checks what `useForeground` does when the application goes to the background and returns. Each
 * test runs it in an effect scope, sends state changes through `Broadcast` as the device would,
 * and watches the cache, the live channel and the router. Stopping the scope at the end removes
 * its listeners, which would otherwise answer the next test's events as well.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { Broadcast } from '@/core/dispatcher'
import { Modal } from '@/core/modal/modal'
import { Route, router } from '@/core/router/router'
import { Sockets } from '@/core/sockets'
import { Application } from '@/core/start/application'
import { Init } from '@/core/start/init'
import { answerRequests } from '@/core/testing'
import { useForeground } from './foreground'

const stopListening = vi.fn()
/**
 * Real time, because the code under test puts off part of its work with `later`.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 50))

async function turn(isActive: boolean) {
  Broadcast.dispatch('device:app:onstatechange', { isActive })
  await settle()
}

// Starts each test unlocked, online and on a screen other than the feed, so that only a test that
// asks for it reaches the reload.
beforeEach(() => {
  Object.assign(Config, { isPhoneShell: true, enable_touch_or_face_id: true })
  Object.assign(Application, { touchOrFaceIdOK: true, isFromNotification: null })
  Object.assign(Init, { touchOrFaceIdChecking: false, touchOrFaceIdHasFailed: false })
  QVDevice.getDevice().networkState = true
  Route.name = 'auth.ranking'
  vi.spyOn(Sockets, 'on').mockReturnValue(stopListening)
})

test('a locked application stays covered in the background and until its owner is recognised', async () => {
  const empty = vi.spyOn(getCache('posts'), 'removeAll')
  const scope = effectScope()
  scope.run(useForeground)
  await turn(false)
  await vi.waitFor(() => expect(Init.isLocked()).toBe(true))
  expect(stopListening).toHaveBeenCalled()

  // The check stays open until the test calls this, so the next lines can show that nothing is
  // emptied before the owner is recognised.
  let recognise = () => {}
  vi.spyOn(Phone, 'checkBiometry').mockReturnValue(new Promise((resolve) => (recognise = resolve)))
  await turn(true)
  expect(empty).not.toHaveBeenCalled()
  recognise()
  await vi.waitFor(() => expect(empty).toHaveBeenCalledOnce())
  expect(Init.isLocked()).toBe(false)
  // Once when the scope starts and once on coming back.
  expect(Sockets.on).toHaveBeenCalledTimes(2)
  scope.stop()
})

test('who comes back to an open dialog keeps what the screen knows, and hears live events again', async () => {
  Config.enable_touch_or_face_id = false
  const empty = vi.spyOn(getCache('posts'), 'removeAll')
  vi.spyOn(Modal, 'hasModalOpened').mockReturnValue(true)
  const scope = effectScope()
  scope.run(useForeground)
  // Zero can't be mistaken for the time that coming back writes here.
  Sockets.lastChangeTS = 0
  await turn(true)
  await vi.waitFor(() => expect(Sockets.lastChangeTS).toBeGreaterThan(0))
  expect(empty).not.toHaveBeenCalled()
  expect(Sockets.on).toHaveBeenCalledTimes(2)
  scope.stop()
})

// The dates lie far on either side of now, the time at which the feed counts as current: 2099 is
// newer and makes it reload, 2020 is older and doesn't. The open springboard prevents the reload
// even with a newer post.
test.each([
  ['is made anew', '2099-01-01 10:00:00', false, 1],
  ['stays as it is', '2020-01-01 10:00:00', false, 0],
  ['stays behind an open springboard', '2099-01-01 10:00:00', true, 0],
])('the feed %s when its newest post is of %s', async (_, updated_at, isSpringboardOpen, reloads) => {
  Object.assign(Config, { enable_touch_or_face_id: false, apiUrl: '/api' })
  answerRequests({ 'GET /posts/all': [{ post: { id: 1, workspace: { id: 1 }, updated_at } }] })
  vi.spyOn(Modal, 'hasModalOpened').mockReturnValue(false)
  vi.spyOn(Modal, 'isOpen').mockReturnValue(isSpringboardOpen)
  // A reload shows as a call of the router's `go`, which is replaced so that no real transition
  // starts.
  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(Promise.resolve() as never)
  Route.name = 'auth.posts.feed'
  const scope = effectScope()
  scope.run(useForeground)
  await turn(true)
  // For the rows that expect no reload the check below passes at once, so a late one needs time to
  // appear first.
  await settle()
  await vi.waitFor(() => expect(go).toHaveBeenCalledTimes(reloads))
  scope.stop()
})
