import { watch } from 'vue'
import { isCancelled } from '@/core/alert/alert'
import { giveBack } from '@/core/alert/questions'
import { isBusy } from '@/core/busy'
import { quietly, type ErrorBody } from '@/core/http'
import { wait } from '@/core/later'
import { getReason } from '@/core/refusals'
import { toParagraph } from '@/core/translations/expressions'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { newWrite } from '@/core/writes'
import { Drafts } from '@/services/drafts/drafts'
import { Comments } from './comments'

/** A comment that completes a decision about a post: it tells of the new status, or what its author shall change. */
type Completion = { post_id: number } & ({ post_status_id: number } | { instruction: string })
type Kept = Completion & { write: string }

const name = 'completions.drafts'
const firstPause = 2000
const longestPause = 60_000

function send({ write, ...completion }: Kept) {
  if ('post_status_id' in completion) return Comments.addPostStatus(completion, write)
  const { post_id, instruction } = completion
  const form = { content: toParagraph(instruction), post_id, mentionUserIds: [], isReviewInstruction: true }
  return Comments.add(form, write)
}

async function deliver(kept: Kept) {
  const drafts = new Drafts<Kept>(name)
  drafts.set(kept.write, kept)
  const isSame = watchPerson()
  for (let pause = firstPause; isSame(); pause = Math.min(2 * pause, longestPause)) {
    try {
      const comment = await quietly(send(kept))
      drafts.remove(kept.write)
      return comment
    } catch (error) {
      const failure = error as ErrorBody
      if (failure.status === 401 || isCancelled(failure)) return // its writer sends it at their next visit
      if (getReason(failure) && !isBusy(failure)) {
        drafts.remove(kept.write)
        if ('instruction' in kept) void giveBack(failure, kept.instruction)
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
export const complete = (completion: Completion) => deliver({ ...completion, write: newWrite() })

watch(
  [() => User.getUserObject()?.id, () => User.isSwitched()],
  ([id]) => {
    if (id) for (const { date: _date, ...kept } of new Drafts<Kept>(name).getAll().values()) void deliver(kept as Kept)
  },
  { immediate: true },
)
