/*
 * Drives the shared `Modal` service and small `Panel` subclasses without rendering a component,
 * and checks how dialogs stack, close, open late and settle the promise of whoever asked.
 * Registering a record stands for a dialog being mounted. `Modal` is one object for the whole
 * program, so what a test has registered is closed and removed before the next. Closing goes
 * through timers, hence the fake clock: before `vi.runAllTimers()` a dialog that was told to close
 * still counts as open.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { Alert } from '@/core/alert/alert'
import { QVDevice } from '@/core/device/device'
import { closeTop, stepBack } from './closeTop'
import { Modal, toModalRecord, type ModalOptions } from './modal'
import { Panel } from './panel'

const register = (options: Record<string, ModalOptions>) => {
  for (const [name, each] of Object.entries(options)) Modal.register(toModalRecord(name, each))
}
const levelOf = (name: string) => Modal.get(name)?.computedZIndex
/**
 * Names come in the order of registration, not of stacking, and invisible dialogs are included.
 */
const openNames = () => Object.values(Modal.modals).flatMap(({ isOpen, name }) => (isOpen ? name : []))

beforeEach(() => {
  vi.useFakeTimers()
  // This also forgets openings that still wait for a dialog to be registered, which destroying the
  // registered names would miss. What was offered stays in `Modal.dialogs`.
  Modal.closeAll()
  for (const name of Object.keys(Modal.modals)) Modal.destroy(name)
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => vi.useRealTimers()
})

describe('modals', () => {
  it('stand one above the other', () => {
    register({ b: {}, c: {}, viewer: { zIndex: 400 }, preview: { zIndex: 301 }, inner: { zIndex: 290 } })
    register({ a: { zIndex: undefined } })
    const levels = (...names: string[]) => names.map((name) => (Modal.open(name), levelOf(name)))
    // `b` asks for 300 while `a` has it, so it gets 310; `preview` asks for 301 and gets 320.
    // `inner` is below 300 and keeps 290. The second `c` counts its own 330 as the highest and
    // moves to 340. `viewer` stands above that with its own 400, which lifts `a` to 410.
    expect(levels('a', 'b', 'preview', 'inner', 'c', 'c', 'viewer', 'a')).toEqual([
      300, 310, 320, 290, 330, 340, 400, 410,
    ])
  })

  it('close from the top, also one that its own level would put below', () => {
    register({ a: {}, b: {}, viewer: { zIndex: 400 }, composer: { zIndex: 315, clickOutsideToDismiss: false } })
    // The levels become 400, 410 and 420, so `viewer` is the last to go although it asks for the
    // highest.
    for (const name of ['viewer', 'b', 'a']) Modal.open(name)
    const closed = []
    while (openNames().length) {
      const before = openNames()
      closeTop()
      vi.runAllTimers()
      closed.push(...before.filter((name) => !openNames().includes(name)))
    }
    expect(closed).toEqual(['a', 'b', 'viewer'])
    // Now `a` gets 300, `composer` its own 315 and `b` 325. The second press finds `composer` on
    // top, which may not be dismissed, and doesn't reach through to `a`.
    for (const name of ['a', 'composer', 'b']) Modal.open(name)
    for (let presses = 0; presses < 2; presses++) {
      closeTop()
      vi.runAllTimers()
      expect(openNames()).toEqual(['a', 'composer'])
    }
  })

  it('take the browser’s back button for the arrow that they have', async () => {
    const prevCallback = vi.fn()
    register({ list: {}, composer: { clickOutsideToDismiss: false, showPrevButton: true, prevCallback } })
    Modal.open('list')
    Modal.open('composer')
    expect([stepBack(), prevCallback.mock.calls.length]).toEqual([true, 1])
    Modal.close('composer')
    vi.runAllTimers()
    stepBack()
    vi.runAllTimers()
    expect([openNames(), stepBack()]).toEqual([[], false])

    // Without an arrow it takes the cross, where there is one.
    register({ password: { clickOutsideToDismiss: false }, live: { clickOutsideToDismiss: false, hasHeader: false } })
    // `password` lies on top. Its default `prevCallback` dismisses it, while that of `live` does
    // nothing for want of a header; `stepBack` returns true for both.
    for (const name of ['live', 'password']) Modal.open(name)
    for (let presses = 0; presses < 2; presses++) {
      expect(stepBack()).toBe(true)
      vi.runAllTimers()
      expect(openNames()).toEqual(['live'])
    }

    // A question that a click beside it leaves open is cancelled.
    for (const close of [closeTop, stepBack]) {
      const answer = Alert.showPrompt({ title: 'Who?', clickOutsideToDismiss: false }).catch(({ message }) => message)
      Alert.showNext()
      // The elements are evaluated in order: the question must be gone right after `close()`,
      // before its answer is awaited.
      expect([close(), Alert.dialog, await answer]).toEqual([true, null, 'cancel'])
      vi.runAllTimers()
    }
  })

  it('leave the one beneath a dialog of the alert layer open', async () => {
    register({ a: {} })
    Modal.open('a')
    const answer = Alert.showConfirm({ title: 'Sure?' }).catch((error) => error.message)
    Alert.showNext()
    closeTop()
    vi.runAllTimers()
    expect([await answer, Modal.isOpen('a')]).toEqual(['cancelBackdrop', true])
  })

  it('close after the current turn, with their callback, and not after they are gone', () => {
    const closeCallback = vi.fn()
    register({ a: { closeCallback }, b: { closeCallback } })
    Modal.close('a')
    Modal.open('a')
    Modal.open('b')
    Modal.close('a')
    // Opening again doesn't call off the close that is already scheduled, so `a` still closes when
    // the timers run. The timer for `b` finds no record and skips its callback.
    Modal.open('a')
    Modal.close('b')
    Modal.destroy('b')
    expect(Modal.isOpen('a')).toBe(true)
    vi.runAllTimers()
    expect(Modal.isOpen('a')).toBe(false)
    expect(closeCallback).toHaveBeenCalledOnce()
  })

  it('count as open unless they were opened invisible; so does a video on the whole screen', () => {
    register({ a: {} })
    Modal.open('a', true)
    expect([Modal.hasModalOpened(), closeTop()]).toEqual([false, false])
    QVDevice.isFullScreen = true
    expect(Modal.hasModalOpened()).toBe(true)
    // `beforeEach` doesn't reset this flag, and left on it would make `hasModalOpened` true in
    // later tests.
    QVDevice.isFullScreen = false
  })

  it('open when their part of the page arrives, unless they were closed meanwhile', () => {
    Modal.offer([{ modalName: 'late', component: vi.fn() }])
    Modal.open('late')
    expect(Modal.dialogs.find(({ modalName }) => modalName === 'late')?.isMounted).toBe(true)
    register({ late: {} })
    expect(Modal.isOpen('late')).toBe(true)
    Modal.destroy('late')
    Modal.open('late')
    // This clears the waiting entry, so the registration that follows finds no request to open.
    Modal.closeAll()
    register({ late: {} })
    expect(Modal.isOpen('late')).toBe(false)
  })
})

describe('a dialog that answers', () => {
  class Choice extends Panel<string> {
    createPanel() {
      return this.ask()
    }
  }

  it('shows what changes in it, also by what its constructor has made', () => {
    let choose = () => {}
    class Count extends Panel {
      chosen = 0
      constructor() {
        super('count')
        // `super` returns the reactive proxy, so `this` here is that proxy and the change is
        // noticed. On the plain object, the computed value read before would stay false.
        choose = () => this.chosen++
      }
      get isOver() {
        return this.chosen > 0
      }
    }
    const panel = new Count()
    const isOver = computed(() => panel.isOver)
    expect(isOver.value).toBe(false)
    choose()
    expect(isOver.value).toBe(true)
  })

  it('resolves, rejects once, and can be asked again at once', async () => {
    register({ choice: {} })
    const panel = new Choice('choice')
    const first = panel.createPanel()
    panel.send('yes')
    expect(await first).toBe('yes')
    // The dialog is still open, as its close is only scheduled, so `Panel` schedules the new
    // opening behind it. The first question's close listener then finds another question and
    // leaves it alone.
    const second = panel.createPanel()
    vi.runAllTimers()
    expect(Modal.isOpen('choice')).toBe(true)
    panel.cancel()
    panel.cancel()
    await expect(second).rejects.toEqual({ message: 'closed' })
    vi.runAllTimers()
    expect(Modal.isOpen('choice')).toBe(false)

    const forgotten = panel.createPanel()
    // A panel holds one question at a time: asking again rejects the earlier one.
    panel.createPanel()
    await expect(forgotten).rejects.toEqual({ message: 'closed' })
  })

  it.each<[string, () => unknown]>([
    ['its cross closes it', () => Modal.dismiss('choice')],
    ['all dialogs close', () => Modal.closeAll()],
    ['its screen goes', () => Modal.destroy('choice')],
    ['the next screen has one of that name', () => register({ choice: {} })],
  ])('says that it is closed when %s', async (_, close) => {
    register({ choice: {} })
    const answer = new Choice('choice').createPanel()
    close()
    // Only the cross needs this, since it closes through a timer; the other three tell the
    // listener at once.
    vi.runAllTimers()
    await expect(answer).rejects.toEqual({ message: 'closed' })
  })

  it('goes on when its own code takes the place of the notice that it is missing', async () => {
    Modal.offer([{ modalName: 'choice', component: vi.fn() }])
    register({ choice: {} })
    const panel = new Choice('choice')
    const answer = panel.createPanel()
    // The record goes without telling the listener, and the name waits with `false`, for visible.
    // `register` tells that from `undefined` and opens the new record instead of rejecting the
    // answer.
    Modal.replace('choice')
    register({ choice: {} })
    expect(Modal.isOpen('choice')).toBe(true)
    panel.send('yes')
    expect(await answer).toBe('yes')
  })

  it('says so as well when it never opens', async () => {
    Modal.offer([
      { modalName: 'slow', component: vi.fn() },
      { modalName: 'forbidden', component: vi.fn(), isOffered: () => false },
    ])
    const slow = new Choice('slow').createPanel()
    Modal.close('slow')
    await expect(slow).rejects.toEqual({ message: 'closed' })
    // An offer that is refused leaves nothing waiting, so `onceClosed` calls back at once and the
    // question is rejected without a `close`.
    await expect(new Choice('forbidden').createPanel()).rejects.toEqual({ message: 'closed' })
  })
})
