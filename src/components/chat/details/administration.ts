/*
 * Carries out the changes to one conversation: its name, cover, muting, pin, members and their
 * rights, and its end. Requests with a single outcome go through `change`, which runs a follow-up
 * on success, either `refresh` or the way to the next conversation. Settings that switch between
 * two states go through `choose`, which is given both states and a `show` function that writes one
 * into the shared conversation object. In both, a refusal makes the conversation check itself.
 */
import { Alert } from '@/core/alert/alert'
import { ask, choice, warning } from '@/core/alert/questions'
import type { ConfirmOptions } from '@/core/alert/records'
import { toLeavingQuestion } from '@/core/alert/unsavedChanges'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { readAnew } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
import { chooseSquareImage } from '@/presentation/images/chooseSquareImage'
import { act, withdraw, type Action } from '@/services/actions'
import { choose } from '@/services/choices'
import { Channel } from '@/services/chat/channel'
import { Channels } from '@/services/chat/channels'
import { isAdministrator, isOwner } from '@/services/chat/members'
import { toReader } from '@/services/people/readers'
import { getOutbox } from '@/services/chat/outbox'
import type { ChannelMember } from '@/services/chat/records'
import { toChannelState } from '@/services/chat/comparedState'
import { see } from '@/services/decisions'
import { useConversation } from '@/components/chat/conversation/context'
import { goToChannels } from '@/components/chat/navigation'
import { getUserName } from '@/presentation/userName'
import { Dispatcher } from '@/services/notifications/topics'

const coverSize = 512

const mutePeriods = [
  ['CHANNEL_MUTE_8_HOURS', '+8 hours'],
  ['CHANNEL_MUTE_24_HOURS', '+24 hours'],
  ['CHANNEL_MUTE_1_WEEK', '+1 weeks'],
  ['CHANNEL_MUTE_FOREVER', '+100 years'],
]

/** What members and administrators change about a conversation. A failed request is shown, and changes nothing. */
export function useAdministration() {
  // Read once: all functions below keep to this conversation, even if the context's ref moves on
  // to another one while a question or a request is open.
  const { value: conversation } = useConversation().conversation
  const { id } = conversation

  /** Shows what the server has made of a change. */
  const refresh = () => Promise.all([conversation.loadInfo(), Channels.renew()]).catch(() => {})

  /** They read along from now on: the server's own list may come late, and what is written next is for them too. */
  function welcome(newcomers: ChannelMember[]) {
    const { users } = conversation
    // Ids are compared as numbers, so that "7" and 7 count as the same person and nobody already
    // in the list is added again.
    users.push(...newcomers.filter(({ id }) => !users.some((user) => Number(user.id) === Number(id))))
    getOutbox(id).addReaders(newcomers.map(toReader))
  }

  // `follow` runs only if `act` ends with something truthy. A caller that leaves the page passes
  // its own follow-up, since the default would load the conversation again.
  const change = async (
    name: string,
    send: (seen?: string) => Promise<unknown>,
    follow: () => unknown = refresh,
    decision: Pick<Action, 'question' | 'seen'> = {},
  ) => (await act(conversation, name, { ...decision, send, refused: () => conversation.check() })) && follow()

  const rename = (name: string) =>
    readAnew(async () => {
      // The update sends the whole channel record, so it is read just before and only its name is
      // replaced. With an older copy, the other fields would go back to former values.
      const { channel } = await Channel.readChannelInfo(id)
      return sendFresh(() => Channel.updateChannel({ ...channel, name }))
    })

  async function renameChannel() {
    const name = await ask(
      Alert.showPrompt({
        title: t('CHAT_DETAILS_PANEL_CUSTOMIZE_RENAME_PROMPT_TITLE'),
        text: t('CHAT_DETAILS_PANEL_CUSTOMIZE_RENAME_PROMPT_TEXT'),
        placeholder: t('CHAT_DETAILS_PANEL_CUSTOMIZE_RENAME_PROMPT_PLACEHOLDER'),
        button: choice('CHAT_DETAILS_PANEL_CUSTOMIZE_RENAME_PROMPT_BUTTON_LABEL'),
      }),
    )
    // A cancelled prompt or a name of mere spaces sends nothing; " Team " is sent as "Team".
    if (name?.trim()) await change('name', () => rename(name.trim()))
  }

  async function editPicture() {
    const picture = await chooseSquareImage(coverSize)
    if (picture) await change('cover', () => Channel.postCover(id, picture))
  }

  function mute() {
    // Looked up at each call, so that `show` writes to the entry that is in the list by then.
    const getSelf = () => conversation.users.find((user) => User.isMe(user.id))
    const isMuted = Boolean(getSelf()?.is_muted)
    // `muteTo` is a period such as "+8 hours", or null to end the muting. The state before is just
    // true or null, because the member's entry tells whether it is muted, not for how long.
    const send = (muteTo: string | null, question?: ConfirmOptions) =>
      choose<string | boolean | null, unknown>(conversation, 'mute', {
        question,
        from: isMuted || null,
        to: muteTo,
        // Takes a period as well as true or null: "+8 hours" sets `is_muted` to true, null sets it
        // to false.
        show(until) {
          const self = getSelf()
          if (self) self.is_muted = Boolean(until)
        },
        send: () => Channel.muteUserChannel(id, muteTo),
        settle: () => void refresh(),
        refused: () => conversation.check(),
      })
    // Choosing a period in the sheet is the decision itself, so `send` gets a question only when
    // the muting is to end.
    if (!isMuted) {
      const buttons = mutePeriods.map(([label, period]) => ({ label: t(label), callback: () => send(period) }))
      return Alert.showActionSheet({ title: t('CHANNEL_MUTE_TITLE'), buttons })
    }
    return send(null, {
      title: t('CHANNEL_MUTE_REACTIVE'),
      subject: conversation.info?.channel.name,
      text: t('CHANNEL_MUTE_REACTIVE_TEXT'),
      button: choice('COMMENT_REPORT_CONFIRM_YES'),
      cancelButtonLabel: t('COMMENT_REPORT_CONFIRM_CANCEL'),
      cancelButtonClasses: ['red'],
    })
  }

  function togglePinChannel() {
    // `info` has to be loaded before this is called, as it does for deleting and for the rights of
    // members.
    const isPinned = Boolean(conversation.info!.pinned)
    return choose(conversation, 'pin', {
      from: isPinned,
      to: !isPinned,
      // Besides the record here, listeners elsewhere are told, with the value being shown at that
      // moment.
      show(pinned) {
        conversation.info!.pinned = pinned
        Dispatcher.dispatch('pinned_channel', { channel: id, pinned })
      },
      send: (pinned) => Channel.putChannelUserPin(id, pinned),
      refused: () => conversation.check(),
    })
  }

  const showNext = () => goToChannels(id)

  const leaveChannel = () =>
    change('leaving', () => withdraw(Channel.deleteUserChannel(id)), showNext, {
      question: toLeavingQuestion({
        title: t('CHANNEL_LEAVE_CONFIRM_TITLE'),
        subject: conversation.info?.channel.name,
        text: t('CHANNEL_LEAVE_CONFIRM_TEXT'),
      }),
    })

  // What was seen of the channel goes to the server along with the deletion, as `state`. `load`
  // can read the channel's present information for comparison.
  const deleteChannel = () =>
    change('deletion', (state) => withdraw(Channel.deleteChannel(id, state)), showNext, {
      question: {
        title: t('CHANNEL_DELETE_CONFIRM_TITLE'),
        subject: conversation.info?.channel.name,
        text: t('CHANNEL_DELETE_CONFIRM_TEXT'),
        button: warning('CHANNEL_DELETE'),
      },
      seen: see(conversation.info!, toChannelState, { load: () => Channel.readChannelInfo(id) }),
    })

  /** Taking the right away needs no question. */
  function promoteUser(member: ChannelMember) {
    // The right to be reached, not the present one: for an administrator this is false, which also
    // makes `question` false.
    const isPromoted = !isAdministrator(conversation.info!, member)
    const question = isPromoted && {
      title: t('CHAT_DETAILS_PANEL_USERS_PROMOTE_LABEL'),
      subject: getUserName(member),
      text: t('CHAT_DETAILS_PANEL_USERS_PROMOTE_TEXT'),
      button: choice('CHAT_DETAILS_PANEL_USERS_PROMOTE_ACTION'),
    }
    // The member's id is part of the name, as in "right 12", so that changes for two members are
    // not taken for the same one.
    return choose(conversation, `right ${member.id}`, {
      question,
      from: !isPromoted,
      to: isPromoted,
      show(isAdmin) {
        // The list may have been loaded again since the sheet was opened, so the entry is found by
        // its id instead of writing to `member`.
        const current = conversation.users.find((user) => user.id === member.id)
        if (current) current.is_admin = isAdmin
      },
      send: (isAdmin) => Channel.putChannelUserAdmin(id, member.id, isAdmin),
      refused: () => conversation.check(),
    })
  }

  const removeUserFromChannel = (member: ChannelMember) =>
    change(`removal ${member.id}`, () => withdraw(Channel.removeUserFromChannel(id, member.id)), refresh, {
      question: {
        title: t('CHAT_DETAILS_PANEL_USERS_REMOVE_LABEL'),
        subject: getUserName(member),
        text: t('CHAT_DETAILS_PANEL_USERS_REMOVE_TEXT'),
        button: warning('CHAT_DETAILS_PANEL_USERS_REMOVE_ACTION'),
      },
    })

  function userAdminAction(member: ChannelMember) {
    // Here the name means the present right, whereas in `promoteUser` it means the one aimed at.
    const isPromoted = isAdministrator(conversation.info!, member)
    const right = {
      label: t(`CHAT_DETAILS_PANEL_USERS_${isPromoted ? 'UNPROMOTE' : 'PROMOTE'}_LABEL`),
      callback: () => promoteUser(member),
    }
    const removal = { label: t('DELETE_USER'), classes: ['red'], callback: () => removeUserFromChannel(member) }
    // An owner's right can't be switched here, so that sheet offers the removal alone.
    const buttons = isOwner(conversation.info!, member) ? [removal] : [right, removal]
    Alert.showActionSheet({ title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'), buttons })
  }

  return {
    refresh,
    rename,
    welcome,
    renameChannel,
    editPicture,
    mute,
    togglePinChannel,
    leaveChannel,
    deleteChannel,
    userAdminAction,
  }
}
