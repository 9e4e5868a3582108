import { Alert } from '@/core/alert/alert'
import { ask, choice, isConfirmed, warning } from '@/core/alert/questions'
import { isLeft } from '@/core/alert/unsavedChanges'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { readAnew } from '@/core/readAnew'
import { sendFresh } from '@/core/writes'
import { chooseSquareImage } from '@/presentation/images/chooseSquareImage'
import { act, isActing, withdraw } from '@/services/actions'
import { Channel } from '@/services/chat/channel'
import { Channels } from '@/services/chat/channels'
import { isAdministrator, isOwner } from '@/services/chat/members'
import { getOutbox } from '@/services/chat/outbox'
import type { ChannelMember } from '@/services/chat/records'
import { toChannelState } from '@/services/chat/comparedState'
import { see, type Seen } from '@/services/decisions'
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
  const { value: conversation } = useConversation().conversation
  const { id } = conversation

  /** Shows what the server has made of a change. */
  const refresh = () => Promise.all([conversation.loadInfo(), Channels.renew()]).catch(() => {})

  /** They read along from now on: the server's own list may come late, and what is written next is for them too. */
  function welcome(newcomers: ChannelMember[]) {
    const { users } = conversation
    users.push(...newcomers.filter(({ id }) => !users.some((user) => Number(user.id) === Number(id))))
    getOutbox(id).addReaders(newcomers.map((user) => Number(user.id)))
  }

  const change = async (
    name: string,
    send: (seen?: string) => Promise<unknown>,
    follow: () => unknown = refresh,
    seen?: Seen,
  ) => (await act(conversation, name, { seen, send, refused: () => conversation.check() })) && follow()

  const rename = (name: string) =>
    readAnew(async () => {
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
    if (name?.trim()) await change('name', () => rename(name.trim()))
  }

  async function editPicture() {
    const picture = await chooseSquareImage(coverSize)
    if (picture) await change('cover', () => Channel.postCover(id, picture))
  }

  async function mute() {
    // Only the list's answer says until when the conversation is muted.
    const follow = () => Channels.renew()
    const self = conversation.users.find((user) => User.isMe(user.id))
    const send = (muteTo: string | null) => change('mute', () => Channel.muteUserChannel(id, muteTo), follow)
    if (!self?.is_muted) {
      const buttons = mutePeriods.map(([label, period]) => ({ label: t(label), callback: () => send(period) }))
      return Alert.showActionSheet({ title: t('CHANNEL_MUTE_TITLE'), buttons })
    }
    const isWanted = await isConfirmed({
      title: t('CHANNEL_MUTE_REACTIVE'),
      subject: conversation.info?.channel.name,
      text: t('CHANNEL_MUTE_REACTIVE_TEXT'),
      button: choice('COMMENT_REPORT_CONFIRM_YES'),
      cancelButtonLabel: t('COMMENT_REPORT_CONFIRM_CANCEL'),
      cancelButtonClasses: ['red'],
    })
    if (isWanted) send(null)
  }

  function togglePinChannel() {
    const pinned = !conversation.info!.pinned
    return change(
      'pin',
      () => Channel.putChannelUserPin(id, pinned),
      () => {
        conversation.info!.pinned = pinned
        Dispatcher.dispatch('pinned_channel', { channel: id, pinned })
      },
    )
  }

  const showNext = () => goToChannels(id)

  async function leaveChannel() {
    if (isActing(conversation, 'leaving')) return
    const title = t('CHANNEL_LEAVE_CONFIRM_TITLE')
    if (!(await isLeft({ title, subject: conversation.info?.channel.name, text: t('CHANNEL_LEAVE_CONFIRM_TEXT') })))
      return
    change('leaving', () => withdraw(Channel.deleteUserChannel(id)), showNext)
  }

  async function deleteChannel() {
    if (isActing(conversation, 'deletion')) return
    const seen = see(conversation.info!, toChannelState, { load: () => Channel.readChannelInfo(id) })
    const title = t('CHANNEL_DELETE_CONFIRM_TITLE')
    const text = t('CHANNEL_DELETE_CONFIRM_TEXT')
    if (await isConfirmed({ title, subject: conversation.info?.channel.name, text, button: warning('CHANNEL_DELETE') }))
      change('deletion', (state) => withdraw(Channel.deleteChannel(id, state)), showNext, seen)
  }

  /** Taking the right away needs no question. */
  async function promoteUser(member: ChannelMember) {
    const isPromoted = !isAdministrator(conversation.info!, member)
    const isWanted =
      !isPromoted ||
      (await isConfirmed({
        title: t('CHAT_DETAILS_PANEL_USERS_PROMOTE_LABEL'),
        subject: getUserName(member),
        text: t('CHAT_DETAILS_PANEL_USERS_PROMOTE_TEXT'),
        button: choice('CHAT_DETAILS_PANEL_USERS_PROMOTE_ACTION'),
      }))
    const send = () => Channel.putChannelUserAdmin(id, member.id, isPromoted)
    if (isWanted)
      change('right', send, () => {
        const current = conversation.users.find((user) => user.id === member.id)
        if (current) current.is_admin = isPromoted
      })
  }

  async function removeUserFromChannel(member: ChannelMember) {
    const isWanted = await isConfirmed({
      title: t('CHAT_DETAILS_PANEL_USERS_REMOVE_LABEL'),
      subject: getUserName(member),
      text: t('CHAT_DETAILS_PANEL_USERS_REMOVE_TEXT'),
      button: warning('CHAT_DETAILS_PANEL_USERS_REMOVE_ACTION'),
    })
    if (isWanted) change('members', () => withdraw(Channel.removeUserFromChannel(id, member.id)))
  }

  function userAdminAction(member: ChannelMember) {
    const isPromoted = isAdministrator(conversation.info!, member)
    const right = {
      label: t(`CHAT_DETAILS_PANEL_USERS_${isPromoted ? 'UNPROMOTE' : 'PROMOTE'}_LABEL`),
      callback: () => promoteUser(member),
    }
    const removal = { label: t('DELETE_USER'), classes: ['red'], callback: () => removeUserFromChannel(member) }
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
