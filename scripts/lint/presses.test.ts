/*
 * Lints short programs with `takenAtPress`. The first table holds late functions that read or lead
 * to what may have changed by then, and must give one report each; the second holds those that
 * took it before, ask first or are exempt, and must give none.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { takenAtPress } from './presses.mjs'

const lint = (code: string) =>
  new Linter().verify(code, {
    plugins: { quorvel: { rules: { presses: takenAtPress } } },
    rules: { 'quorvel/presses': 'error' },
  })
/**
 * Members are looked up only for a class that the module itself makes an instance of, hence the
 * `statuses` line. `workspace` is a field and `id` a getter, and both count as read.
 */
const inService = (members: string) => `
  class Statuses { workspace = null; get id() { return 1 } ${members} }
  export const statuses = reactive(new Statuses())`

// `this.show()` is reported at the call, though the field is touched inside `show`; setting it
// counts like reading it. `form.value` is reported because it stands in `send`: in the other late
// functions a component's values are left alone.
test.each([
  inService('save(status) { act(status, "save", { send: () => put(this.workspace) }) }'),
  inService(
    'save(status) { act(status, "save", { send: () => put(status), settle: () => this.show() }) } show() { this.workspace = 1 }',
  ),
  `${inService('')}; new EditPanel({ load: () => read(statuses.id) })`,
  'const form = ref(1); const save = (tag) => act(tag, "save", { send: () => put(form.value) })',
  'const props = defineProps(); const send = () => put(props.tag); act(tag, "save", { send })',
  'const props = defineProps(); function save(tag) { const send = () => put(props.tag); act(tag, "save", { send }) }',
  'act(tag, "save", { send, settle: () => Modal.close("tag") })',
  'async function save(tag) { if (!(await act(tag, "save", { send }))) return; tell("saved"); go("tags") }',
  'async function save(tag) { if (await act(tag, "save", { send })) reloadState() }',
])('what a late function reads is the next one: %s', (code) => {
  expect(lint(code)).toHaveLength(1)
})

// A comparison that returns early covers all that follows it, and `isShown` counts as a question
// because its body is one. A function that calls `Modal.open` is left out whole, as it fills what
// it opens.
test.each([
  inService('save(status) { const { workspace } = this; act(status, "save", { send: () => put(workspace) }) }'),
  inService(
    'save(post) { act(post, "save", { send, settle() { if (this.workspace !== post) return; this.workspace = 1 } }) }',
  ),
  inService('show(tag) { act(tag, "read", { send, settle(read) { this.workspace = read; Modal.open("a") } }) }'),
  'class Status { label = "a"; save() { act(this, "save", { send: () => put(this.label) }) } }', // one for each opening
  'const form = ref(1); const save = (tag) => act(tag, "save", { send, settle: () => (form.value = 2) })',
  'async function save(tag) { go("tag"); await act(tag, "save", { send, settle: whileHere(() => go("tags")) }) }',
  'const isShown = (tag) => shown === tag; act(tag, "save", { send, settle: () => isShown(tag) && Modal.close("tag") })',
  'async function save(tag) { await act(tag, "save", { send }); if (!isStillThere()) return; go("tags") }',
])('is content with %s', (code) => {
  expect(lint(code)).toEqual([])
})
