import { joinChanges, type Labels } from '@/components/ui/editing/joinChanges'
import { sendForm } from '@/components/ui/form/refused'
import { closed } from '@/core/sending/outcomes'
import { sendFresh } from '@/core/sending/writes'
import { choose, type Choice } from '@/services/choices'
import { readFirst } from '@/services/decisions'
import { findChanges } from '@/services/differences'

interface Change<Kind> extends Pick<Choice<unknown, Kind>, 'failed' | 'refused'> {
  /** Names the record among all others, such as "folder 5". */
  subject: string
  labels: Labels
  load: () => Promise<Kind>
  save: (joined: Kind) => Promise<unknown>
  done: string
}

/** Stores a text of a record. What others have changed since stays; if it is the same text, the person chooses. */
export const changeText = <Kind extends object, Field extends keyof Kind & string>(
  record: Kind,
  field: Field,
  text: Kind[Field],
  { subject, labels, load, save, ...more }: Change<Kind>,
) =>
  choose<Kind[Field], Kind>(record, field, {
    from: record[field],
    to: text,
    show: (text) => Object.assign(record, { [field]: text }),
    send: (text, stored) =>
      sendForm(record, async () => {
        const own = findChanges({ [field]: stored }, { [field]: text })
        const now = await readFirst(load)
        const joined = await joinChanges(subject, now, own, labels)
        if (!joined) throw closed
        if (joined[field] !== now[field]) await sendFresh(() => save(joined))
        return joined
      }),
    settle: (stored) => stored[field],
    within: record,
    ...more,
  })
