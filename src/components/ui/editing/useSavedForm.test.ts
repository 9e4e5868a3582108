/*
 * Runs the saved form against a server that is just an object of texts, which each test changes
 * between loading and sending as a colleague would. `open` mounts the form and hands back its
 * state with a way to close it. Each test waits for `isThere` before typing, since the model is
 * null until the load has answered.
 */
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { User } from '@/core/user/user'
import { useSavedForm } from './useSavedForm'

type Texts = Record<string, string>

/** A form over texts that colleagues change as well, on a page of its own. */
function open(server: { texts: Texts }, save = async (texts: Texts) => void (server.texts = { ...texts })) {
  let form!: ReturnType<typeof useSavedForm<Texts>>
  const page = createApp({
    setup() {
      form = useSavedForm<Texts>({ name: 'texts', load: async () => ({ ...server.texts }), save, done: 'saved' })
      return () => null
    },
  })
  page.mount(document.createElement('div'))
  return { form, close: () => page.unmount(), isThere: () => vi.waitFor(() => expect(form.model).not.toBeNull()) }
}

it('joins what two people have changed, and keeps what is typed while it saves', async () => {
  const server: { texts: Texts } = { texts: { one: '1', two: '2', three: '3' } }
  const { form, isThere } = open(server, async (texts) => {
    // The copy to be sent is taken before this runs, so the edit stays in the form and doesn't
    // reach the server.
    form.model!.three = 'typed meanwhile'
    server.texts = { ...texts }
  })
  await isThere()
  form.model!.one = 'own'
  // `two` is taken out and `four` added, neither touched in the form: both outcomes must survive
  // the joining.
  server.texts = { one: '1', three: '3', four: 'theirs' }
  await form.send()
  expect(server.texts).toEqual({ one: 'own', three: '3', four: 'theirs' })
  expect(form.model).toEqual({ one: 'own', three: 'typed meanwhile', four: 'theirs' })
})

it('goes on from what the server has made of a text', async () => {
  const server: { texts: Texts } = { texts: { one: '1' } }
  const { form, isThere } = open(server, async ({ one }) => void (server.texts = { one: one.trim() }))
  await isThere()
  // The second round starts from the trimmed 'own'. Compared with 'own ' instead, the server's
  // text would differ from what the form began with.
  for (const text of ['own ', 'other ']) {
    form.model!.one = text
    await form.send()
    expect(form.model).toEqual({ one: text.trim() })
  }
})

it('brings what the server has refused back on the next visit', async () => {
  Object.assign(User, { user: { id: 1 } })
  const server = { texts: { one: '1', two: '2' } }
  const first = open(server, () => Promise.reject({ status: 500 }))
  await first.isThere()
  first.form.model!.one = 'own'
  await first.form.send()
  expect(first.form.model!.one).toBe('own')
  // Comes before the unmount, while the form is still there to react to it.
  dispatchEvent(new Event('beforeunload', { cancelable: true }))
  first.close()

  server.texts.two = 'theirs'
  const next = open(server)
  await next.isThere()
  expect(next.form.model).toEqual({ one: 'own', two: 'theirs' })
})
