import { inject, provide, type InjectionKey } from 'vue'
import type { Conversation } from '@/services/chat/conversation'
import type { Outbox } from '@/services/chat/outbox'
import type { ChatMessage } from '@/services/chat/records'

/** What every part of an open conversation works with. */
export interface ConversationContext {
  conversation: Conversation
  box: Outbox
  answerTo: (message: ChatMessage) => void
  goToMessage: (message: ChatMessage) => void
  openForwardModal: (message: ChatMessage) => void
  displayDetailsMessage: (message: ChatMessage) => void
}

const key: InjectionKey<ConversationContext> = Symbol('conversation')
export const provideConversation = (context: ConversationContext) => provide(key, context)
export const useConversation = () => inject(key)!
