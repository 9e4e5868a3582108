import { reactive, watch } from 'vue'
import { TabStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { Drafts } from '@/services/drafts/drafts'

interface Keeper<Kept> {
  get(id: string): Kept | null
  set(id: string, kept: Kept): void
  remove(id: string): void
}

const key = 'campaign.people'
User.onPersonChange(() => TabStore.remove(key))

/** For what somebody writes of others: it stays in this tab, and goes with the one who signs out. */
function createTabKeeper<Kept extends object>(): Keeper<Kept> {
  const userId = User.getUserObject()?.id
  const read = () => {
    const kept = TabStore.get<{ userId?: number; entries: Record<string, Kept> }>(key)
    return kept?.userId === userId ? kept!.entries : {}
  }
  // By the time an answer comes, somebody else may have signed in.
  const write = (entries: Record<string, Kept>) =>
    void (User.getUserObject()?.id === userId && TabStore.set(key, { userId, entries }))
  return {
    get: (id) => read()[id] ?? null,
    set: (id, kept) => write({ ...read(), [id]: kept }),
    remove(id) {
      const { [id]: _sent, ...others } = read()
      write(others)
    },
  }
}

interface Options<State, Kept> {
  start: (kept: Partial<Kept>) => State
  /** Picks what is worth keeping. */
  toKept: (state: State) => Kept
  isAboutOthers?: boolean
}

/** Keeps unsent answers when the panel is closed or the page loads again, until `forget` is called. */
export function useAnswerDraft<State extends object, Kept extends object>(
  id: string,
  { start, toKept, isAboutOthers }: Options<State, Kept>,
) {
  const keeper: Keeper<Kept> = isAboutOthers ? createTabKeeper() : new Drafts<Kept>('campaign.answers')
  const state = reactive(start(keeper.get(id) ?? {})) as State
  // Only what differs from the start: whoever has just looked at their answers gets the latest ones the next time.
  const stop = watch(
    () => JSON.stringify(toKept(state)),
    () => keeper.set(id, toKept(state)),
  )
  function forget() {
    stop()
    keeper.remove(id)
  }
  return { state, forget }
}
