/** The message in the text box of a conversation: how it is joined, divided, compared and kept. */
import { toRaw } from 'vue'
import { getWaiting, isUpload } from '@/services/files/uploads/joinedFiles'
import type { UploadedFile } from '@/services/files/uploads/records'
import type { Link } from '@/services/files/links/records'
import type { ChatMessage, OutgoingAttachment, OutgoingMessage } from './records'

/** An uploaded file, or one that is still being uploaded. */
export type BoxFile = OutgoingAttachment | (UploadedFile & { rotate?: number })
export interface BoxMessage extends Omit<OutgoingMessage, 'attachments'> {
  attachments: BoxFile[]
  /** Of an address that was pasted, while it is still being fetched. */
  preview?: Promise<Link | null>
}

export const newMessage = (): BoxMessage => ({ content: null, attachments: [], link: null, answer: null })

const isStored = (file: BoxFile) => Boolean(file.hard_name)
/** Whether the file is still being uploaded. Files that failed don't count. */
export const isTravelling = (file: BoxFile) => isUpload(file) && !file.hard_name && !file.refusal && !file.errorMessage
/** The local files that would be lost with the page. */
export const getUnstored = ({ attachments }: BoxMessage) => getWaiting(attachments.filter(isUpload))

function toSentFile({ name, hard_name, type, native, rotate, ...rest }: BoxFile): OutgoingAttachment {
  const shownName = 'custom_name' in rest && rest.custom_name ? rest.custom_name : name
  return { name: shownName, hard_name, type, native: toRaw(native), ...(rotate && { rotate }) }
}

/** As it leaves, once its files and its preview are there. */
export async function toOutgoing({ preview, ...message }: BoxMessage): Promise<OutgoingMessage> {
  const link = (await preview) ?? message.link
  return { ...message, link, attachments: message.attachments.map(toSentFile) }
}

/**
 * The server accepts one file for each message. So the other files are sent first, each alone, and the text goes with
 * the last one.
 */
export function splitMessage(message: BoxMessage): BoxMessage[] {
  const files = [...message.attachments]
  const last = files.splice(-1)
  const ahead = files.map((file) => ({ content: null, attachments: [file], link: null }))
  return [...ahead, { ...message, attachments: last }]
}

/** Removes one line break at the end, which comes from pressing Enter to send. */
export const normalizeContent = (content: string | null) => content?.replace(/\r?\n$/, '') || null

/** Joins several messages into one to edit, in the order in which they were written. */
export function joinMessages(messages: BoxMessage[]): BoxMessage {
  const texts = messages.map(({ content }) => content).filter(Boolean)
  return {
    content: texts.join('\n') || null,
    attachments: messages.flatMap(({ attachments }) => attachments),
    link: messages.findLast(({ link }) => link)?.link ?? null,
    answer: messages.findLast(({ answer }) => answer)?.answer ?? null,
  }
}

export const toMark = ({ content, attachments, link, answer }: BoxMessage) =>
  JSON.stringify([content || null, attachments.map(({ hard_name }) => hard_name), link?.url, answer?.id])
/** The same until its writer changes something: a file that arrives meanwhile is still that file. */
export function toOwnMark({ attachments, ...message }: BoxMessage) {
  const toFileMark = ({ native, hard_name }: BoxFile) =>
    native instanceof File ? [native.size, native.lastModified] : hard_name
  return JSON.stringify([toMark({ ...message, attachments: [] }), attachments.map(toFileMark)])
}
export const isEmpty = (message: BoxMessage) => toMark(message) === toMark(newMessage())

/** Removes a part of the text box that turns out to have arrived. */
export function takeOut(sent: OutgoingMessage, { content, attachments, link, answer }: BoxMessage): BoxMessage {
  const isFirst = Boolean(sent.content) && `${content ?? ''}\n`.startsWith(`${sent.content}\n`)
  return {
    content: (isFirst ? content!.slice(sent.content!.length + 1) : content) || null,
    attachments: attachments.filter((file) => !sent.attachments.some(({ hard_name }) => hard_name === file.hard_name)),
    link: link?.url === sent.link?.url ? null : link,
    answer: answer?.id === sent.answer?.id ? null : answer,
  }
}

/** As the browser keeps it, with the files that have arrived, and of what it answers only the id: others have written that. */
export const toStored = ({ content, attachments, link, answer }: BoxMessage): OutgoingMessage => ({
  content,
  link,
  attachments: attachments.filter(isStored).map((file) => ({ ...toSentFile(file), native: undefined })),
  answer: answer && ({ id: answer.id } as ChatMessage),
})
