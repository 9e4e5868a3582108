import { nextTick, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import type { VirtualizerHandle } from 'virtua/vue'
import { tell } from '@/core/alert/questions'
import { Broadcast } from '@/core/dispatcher'
import { later, whenIdle, whenPainted } from '@/core/later'
import { User } from '@/core/user/user'
import { getScrolling, Viewport } from '@/core/viewport'
import type { Conversation } from '@/services/chat/conversation'
import type { ChatMessage } from '@/services/chat/records'

/** Within so many pixels, the list counts as scrolled to its end. */
const nearEnd = 40
const spaceAbove = 30
const holdTime = 150
/** An answered message is looked for no further back. */
const longestSearch = 50

/** Keeps the newest message in view, loads older ones on the way up, and finds what an answer quotes. */
export function useScrolling(
  props: { conversation: Conversation },
  scroller: Ref<HTMLElement | null>,
  list: Ref<VirtualizerHandle | null>,
) {
  const highlighted = ref<number | null>(null)
  /** The first screen of messages is drawn. */
  const isSettled = ref(false)
  let height = 0
  let top = 0
  /** The list is scrolling to a message: it may not be drawn back to its end meanwhile. */
  let isJumping = false
  /** The id of the message to which the list was led. It stays in its place while the rows around it are drawn. */
  let ledTo: number | null = null
  /** The time until which the list counts as moved by hand. */
  let heldUntil = 0

  const isOwnLast = () => User.isMe(props.conversation.messages.at(-1)?.user.id)

  function scrollToBottom() {
    ledTo = null
    props.conversation.setAtEnd(true)
    const area = scroller.value
    if (!area) return
    area.scrollTop = area.scrollHeight
  }

  async function loadOlder() {
    const area = scroller.value
    if (!area || !props.conversation.areMessagesLoaded || area.scrollTop > area.clientHeight) return
    await props.conversation.loadMoreMessage().catch(() => {}) // scrolling on tries again
  }

  function onScroll() {
    if (isJumping || !scroller.value) return
    const { scrollTop, clientHeight, scrollHeight } = scroller.value
    const isUp = scrollTop < top
    top = scrollTop
    if (scrollHeight - scrollTop - clientHeight < nearEnd) props.conversation.setAtEnd(true)
    else if (isUp) props.conversation.setAtEnd(false)
    loadOlder()
  }

  /** Scrolls to the end, but not when it is there already: that would undo a scroll that has just begun. */
  function followEnd(area: HTMLElement) {
    if (Date.now() < heldUntil) later(keepPlace, holdTime)
    else if (area.scrollHeight - area.clientHeight - area.scrollTop > 1) area.scrollTop = area.scrollHeight
  }
  function hold() {
    ledTo = null
    heldUntil = Date.now() + holdTime
  }
  /** On a busy machine the list moves long after the wheel: nothing may draw it back to its end meanwhile. */
  function onWheel({ deltaY }: WheelEvent) {
    hold()
    if (deltaY < 0 && scroller.value!.scrollTop > nearEnd) props.conversation.setAtEnd(false)
  }

  const findIndex = (id: number, { messages } = props.conversation) =>
    messages.findIndex((message) => Number(message.id) === Number(id))
  const getOffset = (id: number) => (list.value?.getItemOffset(Math.max(0, findIndex(id))) ?? 0) - spaceAbove

  /** Rows that aren't drawn yet only have a likely height: the place of a message is sure once it is drawn itself. */
  function followMessage(area: HTMLElement, id: number) {
    const row = area.querySelector(`[data-message="${id}"]`)?.closest('[role=listitem]')
    const distance = row
      ? row.getBoundingClientRect().top - area.getBoundingClientRect().top - spaceAbove
      : getOffset(id) - area.scrollTop
    if (Math.abs(distance) > 1) area.scrollTop += distance
  }

  /** Keeps the last lines, or the message that somebody has gone to, in view when rows grow or a keyboard opens. */
  function keepPlace() {
    const area = scroller.value
    if (!area) return
    const shrunk = height - area.clientHeight
    height = area.clientHeight
    if (isJumping) return
    if (ledTo) followMessage(area, ledTo)
    else if (props.conversation.isAtEnd) followEnd(area)
    else if (shrunk > 0 && Viewport.is('xs')) area.scrollTop += shrunk
  }

  /** Keeps the place before the rows are painted: the observer below would do it a frame later. */
  const onRowsResize = () => (ledTo || props.conversation.isAtEnd) && nextTick(keepPlace)

  /** Returns whether the message is there now. */
  async function loadMoreMessageUntilMessageIsFound({ id }: ChatMessage, conversation: Conversation) {
    while (findIndex(id, conversation) < 0) {
      if (conversation.messages.length >= longestSearch) return false
      if (!(await conversation.loadMoreMessage().catch(() => false))) return findIndex(id, conversation) >= 0
    }
    return true
  }

  /** By then, the rows around it have their heights. Whatever moves the list from here on may do so. */
  async function leaveMessage() {
    highlighted.value = null
    await whenIdle(2000)
    ledTo = null
  }

  function scrollToMessage({ id }: ChatMessage) {
    const { conversation } = props
    conversation.setAtEnd(false)
    isJumping = true
    const top = getOffset(id)
    const isThere = Math.abs((scroller.value?.scrollTop ?? 0) - top) < 1
    scroller.value?.scrollTo({ top, behavior: getScrolling() })
    later(
      () => {
        if (conversation !== props.conversation) return
        isJumping = false
        ledTo = Number(id)
        keepPlace()
        onScroll()
        highlighted.value = Number(id)
        later(leaveMessage, 1000)
      },
      isThere ? 0 : 500,
    )
  }

  async function goToMessage(message: ChatMessage) {
    const { conversation } = props
    const isFound = await loadMoreMessageUntilMessageIsFound(message, conversation)
    await nextTick()
    if (conversation !== props.conversation) return
    if (!isFound) return tell('CHAT_MESSAGE_TOO_OLD', 2500)
    scrollToMessage(message)
  }

  watch(
    [() => props.conversation, () => props.conversation.arrivals, () => props.conversation.usersTyping.length],
    ([conversation, arrivals, typing], [last, before, others]) => {
      if (conversation !== last) return
      if (arrivals === before && typing <= others) return
      if (arrivals !== before && isOwnLast()) later(scrollToBottom, 33)
      else if (conversation.isAtEnd) later(() => conversation.isAtEnd && scrollToBottom(), 33)
    },
  )
  watch(
    () => props.conversation.messages,
    () => (props.conversation.hasGrownAbove = false),
    { flush: 'post', immediate: true },
  )
  /** A conversation begins at its end. */
  async function begin() {
    const { conversation } = props
    highlighted.value = null
    isJumping = false
    top = 0
    scrollToBottom()
    await whenPainted()
    await whenIdle(500)
    if (conversation !== props.conversation) return
    isSettled.value = true
    loadOlder()
  }
  watch(
    () => props.conversation,
    () => (isSettled.value = false),
  )
  watch(() => props.conversation, begin, { flush: 'post' })

  const sizes = new ResizeObserver(keepPlace)
  const stopFollowing = Broadcast.addListener('textarea:resize', () => props.conversation.isAtEnd && scrollToBottom())
  onMounted(() => {
    const area = scroller.value!
    area.addEventListener('wheel', onWheel, { passive: true })
    area.addEventListener('touchmove', hold, { passive: true })
    for (const type of ['pointerdown', 'keydown']) area.addEventListener(type, () => (ledTo = null))
    sizes.observe(area)
    for (const part of area.children) sizes.observe(part)
    begin()
  })
  onBeforeUnmount(() => {
    sizes.disconnect()
    stopFollowing()
  })

  return { highlighted, isSettled, goToMessage, onRowsResize, onScroll, scrollToBottom }
}
