import { quietly, type ErrorBody } from '@/core/http'
import { watchPerson } from '@/core/user/person'
import { postOnce } from './arrived'
import { splitMessage, toOutgoing, type BoxMessage } from './boxMessage'
import { Channels } from './channels'
import { toReader } from '@/services/people/readers'
import { checkReaders } from './readers'
import type { ChatChannel, UserSuggestion } from './records'

/** A conversation, or a person. For a person, the conversation may have to be created. */
export interface ForwardTarget extends Partial<Omit<UserSuggestion, 'id' | 'name'>> {
  id: number
  name: string
  created: boolean
  /** Who reads it, as far as its list or the choice of a person has shown. */
  readers?: string[]
}

export const toChannelTarget = ({ id, name, users }: ChatChannel): ForwardTarget => ({
  id,
  name,
  created: true,
  readers: users?.map(toReader),
})

const openChannel = async ({ id }: ForwardTarget) => (await quietly(Channels.addChannel({ users: [{ id }] }))).id

/** Sends one message to several targets. A second try only sends what is missing. */
export class Forwarding {
  /** By target: what it has received already, by the names of the files. */
  private readonly delivered = new Map<string, Set<string>>()

  /** Why targets could not be reached the last time. */
  failures: ErrorBody[] = []

  /** Returns the targets that could not be reached. */
  async send(message: BoxMessage, targets: ForwardTarget[]) {
    const failed: ForwardTarget[] = []
    this.failures = []
    const isSame = watchPerson()
    for (const target of targets) {
      if (!isSame()) break
      try {
        const channelId = target.created ? target.id : await openChannel(target)
        // What began between two may have grown since.
        if (!target.created) target.readers ??= [toReader(target)]
        if (target.readers) await checkReaders(channelId, target as Required<ForwardTarget>)
        await this.post(channelId, message, this.getDelivered(target))
      } catch (failure) {
        failed.push(target)
        this.failures.push(failure as ErrorBody)
      }
    }
    return failed
  }

  private async post(channelId: number, message: BoxMessage, delivered: Set<string>) {
    const attachments = message.attachments.filter(({ hard_name }) => !delivered.has(`${hard_name}`))
    for (const part of splitMessage({ ...message, attachments })) {
      await postOnce(channelId, await toOutgoing(part))
      for (const { hard_name } of part.attachments) delivered.add(`${hard_name}`)
    }
  }

  private getDelivered({ id, created }: ForwardTarget) {
    const key = `${created}/${id}`
    const delivered = this.delivered.get(key) ?? new Set<string>()
    this.delivered.set(key, delivered)
    return delivered
  }
}
