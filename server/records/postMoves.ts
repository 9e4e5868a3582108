import { refuse } from '../answers'
import { toLines } from '../html'
import type { Server } from '../server'
import { placeAnswers, readAnswer } from './postImport'
import { type Answer, allAnswers, storeAnswers } from './postAnswers'
import type { Post } from './posts'
import type { FormInput, Workspace } from './workspaces'

/** For each field of the destination: a field of the source, or a part of a plain post. */
export type InputMapping = Record<string, number | string | null>

/** The answers as text, for a field of another type. */
const toText = ({ people }: Server, answers: Answer[]) =>
  answers
    .map(({ text, number, date, address, recipientIds }) => {
      const names = recipientIds?.map((id) => people.ref(id).full_name).join(', ')
      return text ?? number ?? date?.slice(0, 10).split('-').reverse().join('/') ?? address ?? names ?? ''
    })
    .join(', ')

function fill(server: Server, post: Post, input: FormInput, from: number | string, source?: FormInput): Answer[] {
  const isForFiles = input.type === 'file' || input.type === 'files'
  if (from === 'attachments') return isForFiles ? placeAnswers(input, [{ attachmentIds: post.attachmentIds }]) : []
  const answers = allAnswers(post).filter(({ inputId }) => inputId === Number(from))
  if (source?.type === input.type || isForFiles) return placeAnswers(input, answers)
  const text =
    from === 'content'
      ? toLines(post.content).trim()
      : from === 'author'
        ? (server.people.ref(post.userId).full_name ?? '')
        : toText(server, answers)
  return placeAnswers(input, (text && readAnswer(server, input, text)) || [])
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

/** Returns the ids of the posts that were moved. */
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
  const inputs = workspaces.form(to.formId)?.workspace_form_inputs ?? []
  const statuses = workspaces.statusesOf(to.id)
  const moved = posts.all.filter((post) => post.workspaceId === from.id && !posts.isGone(post) && isMeant(post))
  const isUsed = (part: string) => Object.values(mapping).includes(part)
  for (const post of moved) {
    const answers = inputs.flatMap((input) => {
      const source = mapping[input.id]
      if (!source) return []
      return fill(
        server,
        post,
        input,
        source,
        sources.find(({ id }) => id === Number(source)),
      )
    })
    const label = workspaces.statuses.get(post.statusId)?.label
    const status = statuses.find((each) => each.label === label) ?? statuses.find((each) => each.default)
    moveReactions(server, post, to)
    posts.all.update(post.id, {
      workspaceId: to.id,
      folderId: null,
      answers: storeAnswers(answers),
      statusId: status?.id ?? null,
      // Content that has become an answer is removed from the post itself.
      ...(isUsed('content') && { content: '' }),
      ...(isUsed('attachments') && { attachmentIds: [] }),
    })
  }
  return moved.map(({ id }) => id)
}
