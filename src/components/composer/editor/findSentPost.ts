import { quietly, type ErrorBody } from '@/core/http'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import { striptags } from '@/presentation/text'
import { isEditing } from '@/services/composer/options'
import type { FilesAnswer } from '@/services/composer/records'
import { getRecipients } from '@/services/composer/submission'
import type { FileAttachment } from '@/services/files/attachment/records'
import { Posts } from '@/services/posts/posts'
import type { Post, PostForm } from '@/services/posts/records'
import { getInputs, type Editor } from './editor'

/** How far the server's clock may be from this one. */
const tolerance = 600_000
const written = ['text', 'long_text', 'select', 'radio']

interface Content {
  texts: unknown[]
  files: (FileAttachment | null | undefined)[]
  link?: { url?: string } | null
  folder?: { id: number } | null
  people?: { id: number | string }[] | null
}

/** Servers that don't know the id of a writing: its post is the one that holds all of this. */
const toMark = ({ texts, files, link, folder, people }: Content) =>
  JSON.stringify([
    striptags(texts.filter(Boolean).join(' ')).replace(/\s+/g, ' ').trim(),
    files.flatMap((file) => file?.custom_name || file?.name || []).sort(),
    link?.url ?? null,
    Number(folder?.id) || null,
    (people ?? []).map(({ id }) => Number(id)).sort(),
  ])

function describeEditor(editor: Editor) {
  const { form, folder } = editor
  const inputs = getInputs(editor)
  const answered = inputs.flatMap(({ type, value }) => (['file', 'files'].includes(type) ? (value as FilesAnswer) : []))
  const resources = [form, ...answered].flatMap(
    (each) => (each as PostForm & FilesAnswer)?.shared_resources ?? (each as FilesAnswer)?.sharedResources ?? [],
  )
  return toMark({
    texts: [form.content, ...inputs.map(({ type, value }) => written.includes(type) && value)],
    files: [
      ...(form.attachments ?? []),
      ...answered.flatMap((answer) => answer?.attachments ?? []),
      ...resources.map(({ attachment }) => attachment),
    ],
    link: form.link,
    folder,
    people: getRecipients(editor),
  })
}

function describePost({ content, workspace_form_input_values: answers, ...post }: Post) {
  return toMark({
    texts: [content, ...answers.map(({ text, workspace_form_input: { type } }) => written.includes(type) && text)],
    files: [
      ...post.attachments,
      ...answers.flatMap(({ attachment, attachments = [] }) => [attachment, ...attachments]),
    ],
    link: post.link,
    folder: post.folder,
    people: post.targetUsers,
  })
}

const getLatestId = () => Math.max(0, ...Posts.filter(({ user }) => User.isMe(user?.id)).map(({ id }) => id))

/** Finds the post on the server when it was sent, but no answer has come. */
async function findArrived({ form, workspace }: Editor) {
  const { sending_id, unanswered } = form
  Posts.resetCache()
  const lists = [Posts.getPostsByUser(), Posts.getScheduledPosts()].map((list) => quietly(list).catch(() => []))
  const posts = (await Promise.all(lists)).flat()
  const isSame = (post: Post) =>
    post.workspace.id === workspace?.id &&
    User.isMe(post.user.id) &&
    post.id > unanswered!.after &&
    toMoment(post.edited_at ?? post.created_at).valueOf() > unanswered!.at - tolerance &&
    unanswered!.marks.includes(describePost(post))
  return posts.find((post) => (post.sending_id ? post.sending_id === sending_id : isSame(post)))
}

/**
 * Each writing has an id that travels with it. A cut line may lose only the answer: then the post is looked for first,
 * so that it isn't stored twice, and gets what has been corrected since.
 */
export async function sendOnce(editor: Editor, body: PostForm, send: (body: PostForm) => Promise<unknown>) {
  const { form } = editor
  if (isEditing(editor) || editor.suggest) return send(body)
  form.sending_id ??= `${Date.now()}-${Math.random().toString(36).slice(2)}`
  const mark = describeEditor(editor)
  const arrived = form.unanswered && (await findArrived(editor))
  if (arrived && describePost(arrived) === mark) return
  if (arrived) return send({ ...body, id: arrived.id, ...(body.workspace_form ? { post_id: arrived.id } : {}) })
  const [at, after] = [Date.now(), getLatestId()]
  try {
    await send({ ...body, sending_id: form.sending_id })
  } catch (failure) {
    const { status } = failure as ErrorBody
    const isUnclear = !status || status >= 500
    if (isUnclear) form.unanswered = { at, after, ...form.unanswered, marks: [...(form.unanswered?.marks ?? []), mark] }
    throw failure
  }
}
