import { reactive, watch } from 'vue'
import { OwnStore } from '@/core/storage'
import type { WriteId } from '@/core/sending/writes'
import { Drafts } from '@/services/drafts/drafts'

interface Options<State, Kept> {
  start: (kept: Partial<Kept>) => State
  /** Picks what is worth keeping. */
  toKept: (state: State) => Kept
  /** What somebody writes of others stays in this tab, and goes with the one who signs out. */
  isAboutOthers?: boolean
}

/** Sends an answer that makes something new, with its draft (`services/drafts/drafts`). */
export type SendOnce = <Body extends object, Answer>(
  body: Body,
  send: (body: Body & WriteId) => Promise<Answer>,
) => Promise<Answer>

/** Keeps unsent answers when the panel is closed or the page loads again, until `forget` is called. */
export function useAnswerDraft<State extends object, Kept extends object>(
  id: string,
  { start, toKept, isAboutOthers }: Options<State, Kept>,
) {
  const drafts = isAboutOthers ? new Drafts<Kept>('campaign.people', OwnStore) : new Drafts<Kept>('campaign.answers')
  const { date: _date, ...begun } = drafts.get(id) ?? {}
  const state = reactive(start(begun as Partial<Kept>)) as State
  void drafts.dropArrived(id, () => Object.assign(state, start({})))
  // Only what differs from the start: whoever has just looked at their answers gets the latest ones the next time.
  const stop = watch(
    () => JSON.stringify(toKept(state)),
    () => drafts.set(id, toKept(state)),
  )
  function forget() {
    stop()
    drafts.remove(id)
  }
  const sendOnce: SendOnce = (body, send) => drafts.sendOnce(id, body, send)
  return { state, forget, sendOnce }
}
