import { quietly } from '@/core/http'
import { isUnheard } from '@/core/sending/outcomes'
import { nameSome } from '@/core/translations/nameSome'
import { t, tHtml } from '@/core/translations/translate'
import { askIfMissed } from '@/services/askIfMissed'
import { isSubscriptionLess } from '@/services/composer/options'
import { getRecipients } from '@/services/composer/submission'
import { Profile } from '@/services/people/profile/profile'
import { findNewcomers, toReader } from '@/services/people/readers'
import { findNewReaders, type Readers } from '@/services/workspaces/readers'
import type { Workspace } from '@/services/workspaces/records'
import { isOpenNow, type Editor } from './editor'

type Recipient = ReturnType<typeof getRecipients>[number]

/** What its writer is asked before others read a post than those for whom it was begun. */
interface News {
  /** HTML. */
  text: string
  /** Who can read its data feed by now. */
  feed?: Readers
  /** Whoever doesn't mean it sees in the form who it is. */
  show?: () => void
}

/** Somebody who was chosen, by the name that their account has by now, as far as the server tells. */
const readPerson = (person: Recipient) =>
  quietly(Profile.getUserProfile(person.id)).then(
    ({ first_name, last_name }) => ({ id: person.id, name: `${first_name ?? ''} ${last_name ?? ''}`.trim() }),
    (failure) => {
      if (isUnheard(failure)) throw failure
      return person
    },
  )

/** Colleagues may have sent a stored post to others meanwhile, and an account can go to another person. */
async function findNewRecipients(editor: Editor, sent: Editor): Promise<News | null> {
  const chosen = getRecipients(editor)
  const recipients = getRecipients(sent)
  const readPeople = () => Promise.all(recipients.map(readPerson))
  const people = (await askIfMissed(editor.feed?.at, readPeople)) ?? recipients
  const marks = findNewcomers(people.map(toReader), chosen.map(toReader))
  const newcomers = people.filter((person) => marks.includes(toReader(person)))
  if (!newcomers.length) return null
  return {
    text: tHtml('UI_POST_NEW_RECIPIENTS', { names: nameSome(newcomers.map(({ name }) => name ?? '')) }),
    show() {
      for (const { id, name } of newcomers) {
        const former = chosen.find((person) => Number(person.id) === Number(id))
        if (former) Object.assign(former, { name, full_name: name, first_name: '', last_name: '' })
      }
    },
  }
}

/** A colleague may have moved a stored post meanwhile: its correction is read where it is by now. */
async function findNewFeedReaders(editor: Editor, { workspace }: Editor, place?: Workspace): Promise<News | null> {
  const isMoved = Number(workspace!.id) !== Number(editor.workspace!.id)
  if (!isMoved && !place) return null
  const { owner } = editor.workspace!
  const people = [editor.form.user, owner, ...getRecipients(editor)].filter((person) => person)
  const known = isSubscriptionLess(editor) ? { openTo: [], people: people.map((one) => toReader(one!)) } : editor.feed
  const feed = await findNewReaders(workspace!.id, known, isMoved ? undefined : async () => place!)
  if (!feed) return null
  return { feed, text: isMoved ? tHtml('UI_POST_MOVED', { feed: workspace!.name }) : t('UI_FEED_NEW_READERS') }
}

/** `sent` is the post as it will be stored, and `place` how its data feed is, if that had to be asked (`readPlace`). */
export async function findNews(editor: Editor, sent: Editor, place?: Workspace): Promise<News | null> {
  const [isForChosen, wasForChosen] = [sent, editor].map(isSubscriptionLess)
  const find = isForChosen ? wasForChosen && findNewRecipients : findNewFeedReaders
  const news = find && editor.workspace && !editor.suggest && (await find(editor, sent, place))
  return news || (isOpenNow(editor) ? { text: t('UI_FEED_OPENED') } : null)
}
