import { isEmail } from '../../src/core/addresses'
import { isEmptyHtml } from '../../src/core/html'
import type { WorkspaceFormInputType } from '../../src/services/workspaces/records'
import { refuse } from '../answers'
import type { Server } from '../server'
import { placeAnswers, readAnswer } from './postImport'
import { type Answer, allAnswers, qualify, storeAnswers, writeWithLinks } from './postAnswers'
import type { Post } from './posts'
import type { FormInput, Workspace } from './workspaces'

/** For each field of the destination: a field of the source, or a part of a plain post. */
type InputMapping = Record<string, number | string | null>

/** What a plain post has in place of answers, as fields of a form would hold it. */
const parts = new Map<string, { type: WorkspaceFormInputType; read: (post: Post) => Partial<Answer>[] }>([
  ['content', { type: 'long_text', read: ({ content }) => (isEmptyHtml(content) ? [] : [{ text: content }]) }],
  ['author', { type: 'recipients', read: ({ userId }) => [{ recipientIds: [userId] }] }],
  ['attachments', { type: 'files', read: ({ attachmentIds }) => (attachmentIds.length ? [{ attachmentIds }] : []) }],
])

const forFiles = ['file', 'files']
const withChoice = ['select', 'radio', 'collection']
/** What a number or a day can't hold: the zero that begins a phone number, and an hour. */
const unheld: Record<string, RegExp> = { numeric: /^(\+|0\d)/, date: /:/ }

const escapeSigns = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/** Answers in words, or null if they have something that words alone can't say. Only long texts are HTML. */
function toWords({ people }: Server, answers: Partial<Answer>[], from: WorkspaceFormInputType) {
  const isRich = from === 'long_text'
  if (isRich && answers.some(({ text }) => /<(?:img|iframe|video|audio)\b|="mention"/i.test(text ?? ''))) return null
  return answers
    .map(({ text, qualification, ...answer }) => {
      const words = text && !isRich ? text : writeWithLinks(people, { ...answer, text })
      return qualify(words, qualification)
    })
    .join(', ')
}

/** The answers for another field, or null if it can't hold all of them. */
function convert(
  server: Server,
  answers: Partial<Answer>[],
  from: WorkspaceFormInputType,
  to: FormInput,
): Partial<Answer>[] | null {
  if (forFiles.includes(from) || forFiles.includes(to.type)) {
    const ids = answers.flatMap(({ attachmentIds = [] }) => attachmentIds)
    const isHeld = forFiles.includes(from) && (to.type === 'files' || (to.type === 'file' && ids.length === 1))
    return isHeld ? answers : null
  }
  if (from === to.type && !withChoice.includes(from)) return answers
  const isOffered = ({ text }: Partial<Answer>) => to.has_dynamic_values || to.values.includes(text!)
  if (from === to.type && answers.every(isOffered)) return answers
  const words = toWords(server, answers, from)
  if (words === null || unheld[to.type]?.test(words)) return null
  if (to.type === 'email') return isEmail(words) ? [{ text: words }] : null
  const read = readAnswer(server, to, to.type === 'long_text' ? escapeSigns(words) : words.replace(/\s+/g, ' '))
  return read?.length ? read : null
}

/** Keeps the reactions for which the destination has the same kind. */
function moveReactions({ posts, workspaces }: Server, post: Post, to: Workspace) {
  for (const reaction of posts.reactionsOf(post)) {
    const kind = workspaces.reactions.get(reaction.reactionId)!
    const same = workspaces.reactions.find(
      ({ workspaceId, name, icon, color }) =>
        workspaceId === to.id && name === kind.name && icon === kind.icon && color === kind.color,
    )
    if (same) posts.reactions.update(reaction.id, { reactionId: same.id })
    else posts.reactions.remove(reaction.id)
  }
}

/**
 * Returns the ids of the posts that were moved. A post stays where the fields that are chosen for it can't hold what it
 * says.
 */
export function movePosts(
  server: Server,
  from: Workspace,
  to: Workspace,
  mapping: InputMapping,
  isMeant: (post: Post) => boolean,
) {
  const { posts, workspaces } = server
  if (from.formId && !to.formId) refuse(400)
  if (from.id === to.id) return [] // they are there already, and keep their answers
  const sources = workspaces.form(from.formId)?.workspace_form_inputs ?? []
  const targets = workspaces.form(to.formId)?.workspace_form_inputs ?? []
  const matches = targets
    .map((input) => ({ input, source: String(mapping[input.id] ?? '') }))
    .filter(({ source }) => source)
  const isUsed = (source: string | number) => matches.some((match) => match.source === String(source))
  const statuses = workspaces.statusesOf(to.id)

  /** Null if one of the fields can't hold its answer. */
  function answer(post: Post) {
    const answers: Answer[] = []
    for (const { input, source } of matches) {
      const field = sources.find(({ id }) => id === Number(source))
      const part = parts.get(source)
      const given = part?.read(post) ?? allAnswers(post).filter(({ inputId }) => inputId === field?.id)
      const isSame = !given.length || field?.id === input.id
      const held = isSame ? given : convert(server, given, (part ?? field)!.type, input)
      if (!held) return null
      answers.push(...placeAnswers(input, held))
    }
    // Answers would hide a text that isn't among them.
    if (!from.formId && answers.length && !isUsed('content') && !isEmptyHtml(post.content)) return null
    const isHeld = ({ inputId }: Answer) => isUsed(inputId) || answers.some((each) => each.inputId === inputId)
    const all = [...answers, ...allAnswers(post).filter((each) => !isHeld(each))]
    // With none that the destination asks for, the post would arrive empty.
    const isShown = !from.formId || !all.length || all.some(({ inputId }) => targets.some(({ id }) => id === inputId))
    return isShown || !isEmptyHtml(post.content) ? all : null
  }

  return posts.all
    .filter((post) => post.workspaceId === from.id && !posts.isGone(post) && isMeant(post))
    .flatMap((post) => {
      const answers = answer(post)
      if (!answers) return []
      const label = workspaces.statuses.get(post.statusId)?.label
      const status = statuses.find((each) => each.label === label) ?? statuses.find((each) => each.default)
      moveReactions(server, post, to)
      posts.all.update(post.id, {
        workspaceId: to.id,
        folderId: null,
        answers: storeAnswers(answers),
        statusId: status?.id ?? null,
        // What has become an answer is removed from the post itself.
        ...(isUsed('content') && { content: '' }),
        ...(isUsed('attachments') && { attachmentIds: [] }),
      })
      return post.id
    })
}
