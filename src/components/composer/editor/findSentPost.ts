import { toChecksum } from '@/core/checksum'
import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { toSentFiles } from '@/services/composer/covers'
import { isEditing } from '@/services/composer/options'
import type { FilesAnswer } from '@/services/composer/records'
import { getRecipients } from '@/services/composer/submission'
import type { FileAttachment } from '@/services/files/attachment/records'
import { toText } from '@/services/differences'
import { asRead } from '@/services/drafts/asRead'
import type { Pressed } from '@/services/drafts/drafts'
import { hasArrived, sendNew, unlessCut, type Search } from '@/services/drafts/sendNew'
import { Posts } from '@/services/posts/posts'
import type { FeedItem, Post, PostForm } from '@/services/posts/records'
import { takenOnce } from '@/services/takenOnce'
import { getInputs, type Editor } from './editor'
import { toFields } from './fields'

const written = ['text', 'long_text', 'select', 'radio']

interface Content {
  texts: unknown[]
  files: (FileAttachment | null | undefined)[]
  link?: { url?: string } | null
  folder?: { id: number } | null
  people?: { id: number | string }[] | null
}

/** For servers that don't keep their answers: the post is the one that holds all of this. */
const toMark = ({ texts, files, link, folder, people }: Content) =>
  JSON.stringify([
    asRead(texts.filter(Boolean).join(' ')),
    files.flatMap((file) => asRead(file?.custom_name || file?.name) || []).sort(),
    asRead(link?.url),
    Number(folder?.id) || null,
    (people ?? []).map(({ id }) => Number(id)).sort(),
  ])

function describeEditor(editor: Editor) {
  const { form, folder } = editor
  const { attachments, shared_resources } = toSentFiles(editor)
  const inputs = getInputs(editor)
  const answered = inputs.flatMap(({ type, value }) => (['file', 'files'].includes(type) ? (value as FilesAnswer) : []))
  const resources = [...(shared_resources ?? []), ...answered.flatMap((answer) => answer?.sharedResources ?? [])]
  return toMark({
    texts: [form.content, ...inputs.map(({ type, value }) => written.includes(type) && value)],
    files: [
      ...(attachments ?? []),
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

/** They follow from the rest, are described above, or are the whole record of a place. */
const described = new Set(
  [
    'content attachments images shared_resources link targetUsers folder folder_id workspace workspace_form',
    'mentionUserIds has_forbidden_word stacked_attachment stacked_shared_resource display_attachment_in_stacked_view',
  ].flatMap((names) => names.split(' ')),
)
/** The words with their marks, however the editor breaks the lines between them. */
const toWords = (html: unknown) => String(html ?? '').replace(/<\/?p>|<br ?\/?>|&nbsp;|\s/g, '')

/** All else that its writer has chosen: dates, an event, how it is shown and who is told of it. */
function describeChoices(editor: Editor, body: PostForm) {
  const choices = Object.entries(body).filter(([name]) => !described.has(name) && !name.endsWith('_option'))
  const answers = getInputs(editor).map(({ id, type, value }) => {
    if (written.includes(type)) return [id, toWords(value)]
    return [id, ['file', 'files'].includes(type) ? null : value]
  })
  const all = [Object.fromEntries(choices), toFields(editor).choices, answers, toWords(body.content)]
  // What is off, empty or missing means the same, and another record is what its id says.
  const isOff = (value: unknown) => [null, undefined, false, ''].includes(value as null) || toText(value) === '[]'
  const toPlain = (_name: string, value: { id?: number } | null) => (isOff(value) ? undefined : (value!.id ?? value))
  return toText(JSON.parse(JSON.stringify(all, toPlain)))
}

const search = (editor: Editor): Search<FeedItem> => ({
  after: Posts.latestId,
  async find({ mark, after }) {
    Posts.resetCache()
    const lists = [Posts.getPostsByUser(), Posts.getScheduledPosts()].map((list) =>
      quietly(list).catch(unlessCut([] as Post[])),
    )
    const post = (await Promise.all(lists))
      .flat()
      .find(
        (one) =>
          one.id > after &&
          one.workspace.id === editor.workspace?.id &&
          User.isMe(one.user.id) &&
          describePost(one) === mark.split('\n')[0],
      )
    return post && ({ post } as FeedItem)
  },
})

/** A draft whose post is there already is no draft. */
export const isPublished = (draft: string, date: string, editor: Editor) => hasArrived(draft, date, search(editor))

/** The server answers with the entry of a list. */
function readPost(answer: unknown) {
  const [entry] = [answer].flat() as (Partial<FeedItem & Post> | null)[]
  return entry?.post ?? entry
}

/** The server knows best: the data feed may be moderated since the form was opened. */
export const isWaiting = (answer: unknown) => Boolean(readPost(answer)?.waiting_for_review)

/** Whether the post is out, as its moderator has left it. */
async function isAccepted(editor: Editor) {
  const post = await Posts.readPost(editor.form.id!)
  return !post.waiting_for_review && describePost(post) === describeEditor(editor)
}

/** A new post is sent once, however often its writer presses; another place is another post. */
export function sendOnce(
  editor: Editor,
  text: Pick<Parameters<typeof sendNew>[0], keyof Pressed>,
  body: PostForm,
  send: (body: PostForm) => Promise<unknown>,
) {
  if (editor.isReview) return takenOnce(send(body), () => isAccepted(editor))
  if (isEditing(editor)) return send(body)
  const { suggest } = editor
  return sendNew<unknown>({
    ...text,
    mark: `${describeEditor(editor)}\n${toChecksum(describeChoices(editor, body))}`,
    send: ({ id, ...press }) =>
      send({ ...body, ...press, ...(id && { id }), ...(id && body.workspace_form ? { post_id: id } : {}) }),
    toId: (answer) => (suggest ? undefined : readPost(answer)?.id),
    ...(!suggest && { search: search(editor) }),
  })
}
