import { Alert } from '@/core/alert/alert'
import { createExclusive } from '@/core/exclusive'
import { Http, quietly } from '@/core/http'
import { wait } from '@/core/later'
import { runAction } from '@/core/navbar/actions'
import { matchAddress } from '@/core/page/links'
import { whileUnread } from '@/core/page/glance'
import { isQuiet } from '@/core/page/quiet'
import { go } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'
import { t } from '@/core/translations/translate'
import { ofPerson, onPersonChange, watchPerson } from '@/core/user/person'
import { hasAttention } from '@/core/windowFocus'
import { dateFormat } from '@/presentation/dates'
import { showOnPage } from '@/components/ui/display/keepInSight'
import { alone } from '@/services/drafts/alone'
import { Drafts } from '@/services/drafts/drafts'
import { forget, isHeld, openNotes, takeFormerNotes, toLock, type Unsent } from './notes'
import type { Pressed } from './pressed'

async function hasArrived({ writes }: Unsent) {
  const find = (write: string) => quietly(Http.findAnswer(write)).catch(() => undefined)
  return writes.length > 0 && (await Promise.all(writes.map(find))).every(Boolean)
}

/** The page has what it loads, too. */
async function untilQuiet() {
  for (let pauses = 0, quiet = 0; quiet < 3; pauses++) {
    await wait(250)
    quiet = isQuiet() && (!Http.pendingCount || pauses > 20) ? quiet + 1 : 0
  }
}

/** A post waits in its dialog, which every page can open. Elsewhere, what was pressed may stand below a long text. */
async function goTo({ name, address, workspace }: Pressed) {
  if (workspace) return runAction('openComposer', { workspace: { value: workspace }, resumes: true })
  const match = matchAddress(new URL(address, location.origin))
  if (!match) return
  await go(match.state, match.params)
  await showOnPage((page) => [...page.querySelectorAll('button')].find((each) => getControlName(each) === name) ?? null)
}

/** Somebody has taken up one of several: they hear of the others once they have done something. */
const hasOthers = ofPerson({ value: false })

/** The same button, pressed again for the same thing. */
const isAlike = (one: Pressed, other: Pressed) =>
  one.name === other.name &&
  one.title === other.title &&
  (one.workspace ?? one.address) === (other.workspace ?? other.address)

type Note = Unsent & { date: string }
/** Settles once they have chosen one, or dismissed them all. */
const offer = (unsent: Map<string, Note>) =>
  new Promise<void>((resolve) => {
    const stop = onPersonChange(resolve)
    function end(ids: Iterable<string>) {
      for (const id of ids) forget(id)
      stop()
      resolve()
    }
    // What was pressed twice leads to one place.
    const notes = [...unsent.values()].filter(
      (note, index, all) => !all.slice(index + 1).some((later) => isAlike(note, later)),
    )
    Alert.showActionSheet({
      isKept: whileUnread(),
      title: t('UI_UNSENT_TITLE'),
      text: t('UI_UNSENT_TEXT'),
      buttons: notes.map((note) => ({
        label: note.name || note.title,
        hint: [note.name && note.title, dateFormat(note.date)].filter(Boolean).join(' · '),
        callback() {
          end([...unsent].flatMap(([id, other]) => (isAlike(note, other) ? id : [])))
          hasOthers.value = notes.length > 1
          void goTo(note)
        },
      })),
      cancel: () => end(unsent.keys()),
    })
  })

/** Returns whether whoever is there has been told all. */
async function remind() {
  if (!isQuiet()) return false
  const isSame = watchPerson()
  const unsent = new Map<string, Note>()
  for (const [id, note] of openNotes().getAll()) {
    if (await isHeld(toLock(id))) continue
    if (await hasArrived(note)) forget(id)
    else unsent.set(id, note)
  }
  if (unsent.size && isSame() && isQuiet()) await offer(unsent)
  else if (unsent.size) return false
  return isSame()
}

const telling = createExclusive()

/** Conversations with messages that no window holds: it may have gone on, or only be loading again. */
async function findLeft() {
  const left: number[] = []
  for (const [id, { channelId }] of new Drafts<{ channelId: number }>('channel.notes').getAll())
    if (!(await isHeld(`channel.notes ${id}`))) left.push(channelId)
  return left
}

/** Tells somebody what hasn't left, and leads back there. What they neither take up nor dismiss is told again. */
export async function tellUnsent() {
  for (const id of await findLeft()) (await import('@/services/chat/outbox')).getOutbox(id)
  await takeFormerNotes()
  await telling.run(async () => {
    while (openNotes().getAll().size) {
      await untilQuiet()
      if (await alone('unsent', remind)) return
    }
  })
}

/** Whoever does the same there again has taken it up by themselves. */
export async function noteDone(pressed: Pressed) {
  for (const [id, note] of openNotes().getAll())
    if (isAlike(note, pressed) && !(await isHeld(toLock(id)))) {
      forget(id)
      break
    }
  if (!hasOthers.value) return
  hasOthers.value = false
  await tellUnsent()
}

/** Whoever looks at an open window has sent from there what a closed one has left. That lets go of it a moment later. */
async function lookForLeft() {
  await wait(1000)
  if (hasAttention() && (await findLeft()).length) await tellUnsent()
}
// Without locks, nobody can tell a closed window from one that is still sending.
if (navigator.locks) for (const act of ['focus', 'visibilitychange']) addEventListener(act, lookForLeft)
