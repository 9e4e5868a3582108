/*
 * Checks two directives on elements that a small Vue app draws, with events sent by hand and a
 * fake clock in place of waiting. One test covers how long a touch must last and what becomes of
 * its end, the other which broadcasts a scroll sets off, by route and distance from the end.
 */
import { createApp, h, reactive, withDirectives, type Directive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Broadcast } from '@/core/dispatcher'
import { Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { vLongPress } from './longPress'
import { vWhenScrolled } from './whenScrolled'

/**
 * The root is never put into the document, so events sent to the element don't bubble up to it.
 */
function mount(tag: string, directive: Directive, value?: unknown) {
  const props = reactive({ value })
  const root = document.createElement('div')
  const app = createApp({ render: () => withDirectives(h(tag), [[directive, props.value]]) })
  app.mount(root)
  return { element: root.firstElementChild as HTMLElement, props, app }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('runs a long press once, and none that ended early', () => {
  const run = vi.fn()
  const { element } = mount('div', vLongPress, run)
  // Each round goes on to 1000 ms after the touch began, so a timer that the end had left running
  // would show up below.
  for (const end of ['touchend', 'pointercancel']) {
    element.dispatchEvent(Object.assign(new Event('touchstart'), { touches: [{}] }))
    vi.advanceTimersByTime(500)
    element.dispatchEvent(new Event(end))
    vi.advanceTimersByTime(500)
  }
  element.dispatchEvent(Object.assign(new Event('touchstart'), { touches: [{}] }))
  // The touch isn't ended this time. Nothing at 500 ms and one run at 700 ms put the limit between
  // the two.
  vi.advanceTimersByTime(500)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  expect(run).toHaveBeenCalledTimes(1)
  // The end of the touch that has run it is no click. Any other may be one.
  const isClick = () => element.dispatchEvent(new Event('touchend', { cancelable: true }))
  // `dispatchEvent` returns false once a listener has prevented the default: the first end is
  // swallowed, the second is let through.
  expect([isClick(), isClick()]).toEqual([false, true])
})

it('asks for more near the end, on endless screens only', () => {
  vi.spyOn(User, 'getUserObject').mockReturnValue({ unread_posts: [4] } as never)
  const heard: string[] = []
  const undo = (['scroll:onscroll', 'scroll:load-more-posts'] as const).map((name) =>
    Broadcast.addListener(name, () => heard.push(name)),
  )
  const { element, app } = mount('div', vWhenScrolled)
  // Nothing is laid out here, so the heights are set by hand. At 1399 there are 2000 - 500 - 1399
  // = 101 px left below, at 1400 just 100, where more is asked for.
  Object.defineProperties(element, { clientHeight: { value: 500 }, scrollHeight: { value: 2000 } })
  const scrollTo = (state: string, top: number) => {
    Route.name = state
    element.scrollTop = top
    // Five events in a row must be heard as one.
    for (let count = 0; count < 5; count++) element.dispatchEvent(new Event('scroll'))
    vi.advanceTimersByTime(60)
    // Emptying the list lets each call return only what it caused itself.
    return heard.splice(0)
  }
  expect(scrollTo('auth.posts.feed', 1399)).toEqual(['scroll:onscroll'])
  expect(scrollTo('auth.posts.feed', 1400)).toEqual(['scroll:onscroll', 'scroll:load-more-posts'])
  expect(scrollTo('auth.chat', 1500)).toEqual([])
  app.unmount()
  // The same place near the end is silent once the directive is gone.
  expect(scrollTo('auth.posts.feed', 1500)).toEqual([])
  undo.forEach((remove) => remove())
})
