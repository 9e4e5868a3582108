import { computed, effectScope, shallowRef, watch } from 'vue'
import { wait } from '@/core/later'
import { Route } from '@/core/router/router'
import { openConversation } from '@/services/chat/conversation'
import { toReader } from '@/services/people/readers'
import { getOutbox } from '@/services/chat/outbox'
import { useReading } from './reading'

/** After so many milliseconds the next conversation shows without its messages. */
const longestWait = 100

const open = (id: number) => ({ ...openConversation(id, Boolean(Route.params.unread)), box: getOutbox(id) })

/**
 * The conversation that the address names, and what is being written in it. The one before stays until its messages are
 * there: then they take its place, in the same rows. Words are for the new one from the start: they go into its `nextBox`.
 */
export function useShownConversation() {
  const wanted = computed<number>((before) =>
    Route.name === 'auth.chat.channel' ? Number(Route.params.id) : (before ?? 0),
  )
  const shown = shallowRef(open(wanted.value))

  watch(wanted, async (id, _, onCleanup) => {
    let isWanted = true
    onCleanup(() => (isWanted = false))
    if (id === shown.value.conversation.id) return
    const next = open(id)
    await Promise.race([next.isThere, wait(longestWait)])
    if (isWanted) shown.value = next
    else next.leave()
  })
  watch(
    shown,
    ({ conversation, box, leave }, _, onCleanup) => {
      const scope = effectScope()
      scope.run(() => {
        useReading(conversation)
        watch(
          () => conversation.messages,
          (messages) => box.noteArrived(messages),
          { immediate: true },
        )
        watch(
          [() => box.isEmpty, () => conversation.users.map(toReader)],
          ([, readers]) => readers.length && box.noteReaders(readers),
          { immediate: true },
        )
        watch(
          () => box.message.content,
          (content) => content && conversation.noteTyping(),
        )
      })
      onCleanup(() => {
        scope.stop()
        leave()
        box.saveDraft()
      })
    },
    { immediate: true },
  )

  return {
    conversation: computed(() => shown.value.conversation),
    box: computed(() => shown.value.box),
    nextBox: computed(() => getOutbox(wanted.value)),
  }
}
