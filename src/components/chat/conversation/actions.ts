/*
 * Gives the parts of an open conversation what they need to react to a message and to offer its
 * action sheet. Reacting, copying and deleting are carried out here, while answering, forwarding
 * and showing details are passed on to the handlers of the surrounding conversation context, which
 * has to be provided first. `showActions` leads into `addReactions` when the sheet is to hold
 * everything.
 */
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import type { ActionSheetButton } from '@/core/alert/records'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Channel } from '@/services/chat/channel'
import type { ChatMessage } from '@/services/chat/records'
import { copyText } from '@/services/clipboard'
import { striptags } from '@/presentation/text'
import { quietly } from '@/core/http'
import { ReactionMessage } from '@/components/chat/whoReacted/reactionMessage'
import { useConversation } from './context'

/** What one can do with a message. */
export function useMessageActions() {
  const { conversation, answerTo, openForwardModal, displayDetailsMessage } = useConversation()

  async function addReactions(message: ChatMessage) {
    // Taken before the question: another conversation may be opened while the picker waits, and
    // the emoji belongs to the one with this message.
    const current = conversation.value
    const emoji = await ask(Alert.showReactions())
    if (emoji) await current.react(message, emoji)
  }

  function showReactions(message: ChatMessage) {
    // The request starts at once, and the panel gets its promise instead of waiting for the
    // answer.
    const reactionsResolver = quietly(Channel.getReactionsByMessage(message))
    ask(ReactionMessage.createPanel({ reactionsResolver }))
  }

  /**
   * Everything after a long press, which takes the place of the system's own choice of words, and on a touch screen, where
   * no button to react stands beside the message.
   */
  function showActions(message: ChatMessage, hasAll = false) {
    if (message.deleted_at) return
    const isOwn = User.isMe(message.user.id)
    // A list of one or none, so that spreading it leaves no gap for a button that doesn't apply.
    const button = (key: string, run: (message: ChatMessage) => unknown, isThere = true): ActionSheetButton[] =>
      isThere ? [{ label: t(key), callback: () => run(message) }] : []
    Alert.showActionSheet({
      buttons: [
        ...button('CHAT_ANSWER_ACTION_TITLE', answerTo),
        ...button('CHAT_FORWARD_ACTION_TITLE', openForwardModal),
        ...button('CHAT_REACT_ACTION_TITLE', addReactions, hasAll),
        ...button(
          'UI_COPY',
          ({ content }) => copyText(striptags(content), 'UI_COPIED'),
          hasAll && Boolean(message.content),
        ),
        ...button('CHAT_DELETE_ACTION_TITLE', (each) => conversation.value.deleteMessage(each), isOwn),
        ...button('CHAT_DETAILS_ACTION_TITLE', displayDetailsMessage, isOwn && conversation.value.users.length > 2),
      ],
    })
  }

  return { addReactions, showReactions, showActions }
}
