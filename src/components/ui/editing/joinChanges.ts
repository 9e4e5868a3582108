import { ask } from '@/core/alert/questions'
import { askOnce } from '@/core/sending/readAnew'
import { applyChanges, findChanges, type Changes } from '@/services/differences'
import { Conflicts } from './conflicts'
import { findOwn, noteSent } from './ownValues'
import { showBoth, type Label } from './values'

/** By field; one within a list by its name, or by its path ("files/12/name"). Nobody is asked about what follows from another field, as an address does from its title. */
export type FieldLabels = Record<string, Label | { follows: string }>
/** Asked for only when two people have changed the same field. */
export type Labels = () => FieldLabels | Promise<FieldLabels>

/**
 * The record with what somebody has changed in it. Where others have changed the same field since, both versions are
 * shown and the person chooses; nothing comes back when they rather go on writing. What this person has sent themselves
 * counts as seen: `subject` names the record among all others, such as "brand 5". What comes back is sent by `sendFresh`
 * (`core/sending/writes`).
 */
export async function joinChanges<Model extends object>(
  subject: string,
  now: Model,
  given: Changes | null,
  getLabels: Labels = () => ({}),
): Promise<Model | null> {
  if (!given) return now
  const current = now as Record<string, unknown>
  const fields = Object.keys(given.after)
  const seen = Object.fromEntries(findOwn(subject, current, fields).map((field) => [field, current[field]]))
  const changes = { ...given, before: { ...given.before, ...seen } }
  const joined = await join(subject, now, changes, getLabels)
  const own = joined && findChanges(now, joined)
  if (own) noteSent(subject, joined as Record<string, unknown>, Object.keys(own.after))
  return joined
}

async function join<Model extends object>(
  subject: string,
  now: Model,
  changes: Changes,
  getLabels: Labels,
): Promise<Model | null> {
  const found: { key: string; theirs: unknown; own: unknown }[] = []
  const joined = applyChanges(now, changes, (key, theirs, own) => {
    found.push({ key, theirs, own })
    return own
  })
  if (!found.length) return joined

  const labels = await getLabels()
  const labelOf = (key: string) => labels[key] ?? labels[key.slice(key.lastIndexOf('/') + 1)]
  const leaderOf = (key: string) => {
    const label = labelOf(key)
    return typeof label === 'object' && 'follows' in label ? label.follows : null
  }
  const shown = found.filter(({ key }) => !leaderOf(key))
  const conflicts = shown.map(({ key, ...values }) => showBoth(labelOf(key) as Label | undefined, values))
  const choose = () => ask(Conflicts.createPanel(conflicts))
  const answers = conflicts.length ? await askOnce(JSON.stringify([subject, conflicts]), choose) : []
  if (!answers) return null
  const isTheirs = (index: number) => {
    const leader = leaderOf(found[index].key)
    const asked = shown.findIndex((each) => (leader ? each.key === leader : each === found[index]))
    return answers[asked] === 'theirs'
  }
  let index = 0
  return applyChanges(now, changes, (_key, theirs, own) => (isTheirs(index++) ? theirs : own))
}
