import { watch } from 'vue'
import { isCancelled } from '@/core/alert/alert'
import { giveBack } from '@/core/alert/giveBack'
import { tell } from '@/core/alert/questions'
import { isBusy } from '@/core/sending/busy'
import { quietly, type ErrorBody } from '@/core/http'
import { wait } from '@/core/later'
import { getReason } from '@/core/refusals'
import { toParagraph } from '@/core/translations/expressions'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import { Drafts, type Pressed } from '@/services/drafts/drafts'
import { sendNew } from '@/services/drafts/sendNew'
import { Posts } from '@/services/posts/posts'
import { searchComments, toMark, toStatusMark } from './arrived'
import { Comments } from './comments'

/** A comment that completes a decision about a post: it tells of the new status, or what its author shall change. */
type Completion = { post_id: number } & ({ post_status_id: number } | { instruction: string })
type Kept = Completion & { key: string }

const name = 'completions.drafts'
const firstPause = 2000
const longestPause = 60_000
/** Two minutes, with these pauses. */
const mostLooks = 6

function send({ key: _key, ...completion }: Kept, writeId: WriteId) {
  if ('post_status_id' in completion) return Comments.addPostStatus({ ...completion, ...writeId })
  const { post_id, instruction } = completion
  const form = { content: toParagraph(instruction), post_id, mentionUserIds: [], isReviewInstruction: true }
  return Comments.add({ ...form, ...writeId }, true)
}

const sendOnce = (kept: Kept, pressed: Pressed) =>
  sendNew({
    ...pressed,
    isByItself: true,
    mark:
      'instruction' in kept ? toMark({ content: toParagraph(kept.instruction) }) : toStatusMark(kept.post_status_id),
    send: (writeId) => send(kept, writeId),
    search: searchComments(
      () => Posts.find(kept.post_id)?.comments ?? [],
      () => Posts.readPost(kept.post_id),
    ),
  })

async function sendUntilStored(kept: Kept) {
  const drafts = new Drafts<Kept>(name)
  drafts.set(kept.key, kept)
  const pressed = drafts.press(kept.key)
  const isSame = watchPerson()
  let looks = 0
  for (let pause = firstPause; isSame(); pause = Math.min(2 * pause, longestPause)) {
    try {
      const comment = await quietly(sendOnce(kept, pressed))
      drafts.remove(kept.key)
      return comment
    } catch (error) {
      const failure = error as ErrorBody
      if (failure.status === 401 || isCancelled(failure)) return // its writer sends it at their next visit
      // What may have arrived is looked for, and then given back: sent again by itself, it could come twice.
      if (failure.mayBeDone ? ++looks > mostLooks : getReason(failure) && !isBusy(failure)) {
        drafts.remove(kept.key)
        if ('instruction' in kept) void giveBack(failure, kept.instruction)
        else if (failure.mayBeDone) tell(failure.mayBeDone)
        return
      }
      await wait(pause)
    }
  }
}

/**
 * The decision has been stored, and can't be made again: so its comment is sent until it has arrived, also from the next
 * page. Returns what the server has stored, or nothing when the comment has become pointless.
 */
export const complete = (completion: Completion) => sendUntilStored({ ...completion, key: `${Math.random()}` })

watch(
  [() => User.getUserObject()?.id, () => User.isSwitched()],
  ([id]) => {
    if (id)
      for (const { date: _date, ...kept } of new Drafts<Kept>(name).getAll().values())
        void sendUntilStored(kept as Kept)
  },
  { immediate: true },
)
