/*
 * Tests the alert layer mounted in a page, with a clock that moves only when a test lets it.
 * Requests go through `Alert`, whose state is shared by all the tests, and the answers come from
 * clicks and keys on the elements drawn. The teardown therefore ends what is shown and lets time
 * pass before it unmounts the layer and brings back the real clock.
 */
import { createApp } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import AlertLayer from './AlertLayer.vue'

// Each media query is answered with a match, whatever it asks.
vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener: vi.fn() }))

/**
 * The async variant also lets promises go on between the timers, which the dialogs need to get
 * from one step to the next.
 */
const pass = (duration: number) => vi.advanceTimersByTimeAsync(duration)
/**
 * The order matters: a lasting toast is found only while neither a dialog nor a short toast is
 * there.
 */
const getShown = () => Alert.dialog ?? Alert.toast ?? Alert.lastingToasts[0]
const shown = () => (getShown() as { title?: string } | undefined)?.title

async function press(name: string) {
  // What is drawn after one import may begin another, so a single wait could end too early.
  for (let round = 0; round < 3; round++) await vi.dynamicImportSettled()
  const buttons = [...document.querySelectorAll<HTMLElement>('[role="dialog"] button')]
  // Without such a button this throws, so a dialog that is missing fails the test here.
  buttons.find(({ textContent }) => textContent.trim() === name)!.click()
  await pass(400)
}

async function type(text: string) {
  await vi.dynamicImportSettled()
  const field = document.querySelector<HTMLInputElement>('input, textarea')!
  field.value = text
  // Setting the value from a script fires no event, so Vue would not notice the text without this
  // one.
  field.dispatchEvent(new Event('input'))
  return field
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') })
  const page = createApp(AlertLayer)
  page.mount(document.body.appendChild(document.createElement('div')))
  // Vitest runs the returned function after each test. The 400 ms must pass before the real timers
  // return, or what ends here would never finish.
  return async () => {
    Alert.end()
    await pass(400)
    page.unmount()
    document.body.replaceChildren()
    vi.useRealTimers()
  }
})

describe('the alert layer', () => {
  it('shows what was asked for in one turn one after the other', async () => {
    Alert.showToast({ title: 'one' })
    // A rejection that nobody handles would fail the run, however the dialog ends.
    Alert.showConfirm({ title: 'two' }).catch(() => {})
    Alert.showToast({ title: 'three', duration: 1000 })
    expect(shown()).toBeFalsy()
    // The toast has no duration of its own: it is still there at 2990 ms and gone at 3020, and by
    // 3320 the next one has its turn.
    await pass(2990)
    expect(shown()).toBe('one')
    await pass(30)
    expect(shown()).toBeFalsy()
    await pass(300)
    expect(shown()).toBe('two')
    // A confirmation doesn't end by itself, so five seconds change nothing.
    await pass(5000)
    await press('POST_DIALOG_CLOSE')
    expect(shown()).toBe('three')
    await pass(1000)
    expect(shown()).toBeFalsy()
  })

  it('hides a lasting toast only, also one that still waits for its turn', async () => {
    Alert.showToast({ title: 'short' })
    Alert.showToast({ title: 'over', duration: -1 })
    Alert.showToast({ title: 'lasting', duration: -1 })
    await pass(100)
    // This drops 'over' before it has been shown, and leaves both 'short' on the page and
    // 'lasting' in line.
    Alert.hideToast()
    await pass(100)
    expect(shown()).toBe('short')
    await pass(60_000)
    expect(shown()).toBe('lasting')
    Alert.hideToast()
    await pass(1)
    expect(shown()).toBeFalsy()
  })

  it('keeps requests while it is paused', async () => {
    Alert.pause()
    Alert.showToast({ title: 'one' })
    await pass(100)
    Alert.play()
    await pass(100)
    // Playing alone shows nothing yet. The next request sets the queue going, and 'one', kept from
    // the pause, comes before 'two'.
    expect(shown()).toBeFalsy()
    Alert.showToast({ title: 'two' })
    await pass(100)
    expect(shown()).toBe('one')
    // Long enough for both toasts to run out.
    await pass(10_000)
  })

  const ok = { button: { label: 'OK' } }
  // Has half a second, which the answer drops: 10:20:30.500 comes back as 1769941230, in whole
  // seconds.
  const day = new Date('2026-02-01T10:20:30.500Z')
  const beside = async () => {
    await vi.dynamicImportSettled()
    document.querySelector<HTMLElement>('.backdrop')!.click()
  }
  const enter = async () => (await type('text')).dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))

  const empty = async () => {
    const field = await type('')
    field.dispatchEvent(new Event('change'))
    await press('OK')
  }

  // Each row holds a name, the question, what somebody does and the outcome. The end of the
  // period, 1773144000, is noon on 10 March 2026, the time at which the clock was set.
  it.each<[string, () => Promise<unknown>, () => Promise<unknown>, unknown]>([
    ['a confirmation', () => Alert.showConfirm(ok), () => press('OK'), undefined],
    ['a click beside it', () => Alert.showConfirm(ok), beside, 'cancelBackdrop'],
    ['a text', () => Alert.showPrompt(ok), enter, 'text'],
    ['no text', () => Alert.showPrompt(ok), () => press('OK'), 'cancel'],
    ['a click beside the text', () => Alert.showPrompt(ok), beside, 'nothing'],
    ['an untouched date', () => Alert.showPromptDate({ ...ok, defaultValue: day }), () => press('OK'), 1769941230],
    ['no date', () => Alert.showPromptDate(ok), () => press('OK'), 'cancel'],
    ['an emptied date', () => Alert.showPromptDate({ ...ok, defaultValue: day }), empty, 'cancel'],
    [
      'a period until now',
      () => Alert.showPromptPeriod({ ...ok, defaultValue: day }),
      () => press('OK'),
      { start: 1769941230, end: 1773144000 },
    ],
    ['no period', () => Alert.showPromptPeriod(ok), () => press('OK'), 'cancel'],
    [
      'a form of long texts',
      () => Alert.showTextArea({ ...ok, textAreas: [{ label: 'Why', value: '' }] }),
      () => press('OK'),
      [{ label: 'Why', value: '' }],
    ],
    [
      'a form with a line',
      () => Alert.showTextArea({ ...ok, inputs: [{ label: 'Who' }] }),
      async () => (await type('me'), press('OK')),
      { inputs: [{ label: 'Who', value: 'me' }], textAreas: [] },
    ],
  ])('answers %s', async (_name, ask, act, expected) => {
    // Turns a rejection into its message, so that answers and cancellations are compared in the
    // same way.
    const answer = ask().catch((error) => error.message)
    await pass(10)
    await act()
    await pass(400)
    // A promise that is still open after 10 ms counts as 'nothing'. That is expected for a click
    // beside the text, although the dialog is gone by then.
    expect(await Promise.race([answer, pass(10).then(() => 'nothing')])).toEqual(expected)
    expect(Alert.dialog).toBeNull()
  })

  it('gives a text that somebody has typed its links and line breaks', async () => {
    Config.setCurrentPlatform({ hostnames: [] } as unknown as PlatformConfig)
    Alert.showConfirm({ text: 'Confidentiel\nhttps://example.org/regles', isTyped: true }).catch(() => {})
    await pass(10)
    // Repeated until the link is there; the line break is looked for only afterwards.
    await vi.waitFor(() => expect(document.querySelector('[role="dialog"] a')?.textContent).toContain('example.org'))
    expect(document.querySelector('[role="dialog"] br')).not.toBeNull()
  })

  it('runs a choice once, however often it is pressed', async () => {
    const [callback, cancel] = [vi.fn(), vi.fn()]
    Alert.showActionSheet({ buttons: [{ label: 'Pin', callback }], cancel })
    await pass(10)
    await vi.dynamicImportSettled()
    const [button] = document.querySelectorAll<HTMLElement>('[role="dialog"] button')
    // Both clicks come in one turn, before Vue can redraw and take the button away.
    button.click()
    button.click()
    expect([callback.mock.calls.length, cancel.mock.calls.length]).toEqual([1, 0])
  })
})
