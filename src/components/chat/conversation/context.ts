import { inject, provide, type InjectionKey, type Ref } from 'vue'
import type { Conversation } from '@/services/chat/conversation'
import type { ChatMessage } from '@/services/chat/records'

/** What every part of an open conversation works with. */
interface ConversationContext {
  /** Changes when somebody opens another conversation in the same screen. */
  conversation: Readonly<Ref<Conversation>>
  answerTo: (message: ChatMessage) => void
  goToMessage: (message: ChatMessage) => void
  openForwardModal: (message: ChatMessage) => void
  displayDetailsMessage: (message: ChatMessage) => void
}

const key: InjectionKey<ConversationContext> = Symbol('conversation')
export const provideConversation = (context: ConversationContext) => provide(key, context)
export const useConversation = () => inject(key)!
