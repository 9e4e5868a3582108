import { reactive, toRaw } from 'vue'
import { Alert } from '@/core/alert/alert'
import type { AlertEntry, AlertEntryOf } from '@/core/alert/records'
import { createCardContext, rules } from '@/services/posts/permissions'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import type { Card } from './card'

const workspace = { id: 4, name: 'Jardin', category: { id: 3 }, owner: { id: 9 } }

export function createPost(changes: object = {}) {
  const { workspace: settings, ...fields } = changes as { workspace?: object }
  return reactive({
    id: 5,
    user: { id: 2, full_name: 'Léa' },
    likes: [],
    comments: [],
    attachments: [],
    workspace_form_input_values: [],
    workspace: { ...workspace, ...settings },
    ...fields,
  }) as unknown as Post
}

/** A post as it is after it came from the server. */
export const receivePost = async (changes: object = {}) =>
  (await Posts.keep(Promise.resolve([{ post: toRaw(createPost(changes)) }])))[0]

/** What the parts of a card ask, without a card on the page. */
export function createCard(post = createPost()) {
  const context = createCardContext(post, reactive({}))
  const may: Card['may'] = (rule) => rules[rule](post, context)
  return { post, props: { post }, state: context.card, context, may, shownTags: { value: [] } } as unknown as Card
}

/** The dialog that was asked for last; it leaves the queue. */
export const takeAlert = <Type extends AlertEntry['type']>(_type: Type) => Alert.alerts.pop() as AlertEntryOf<Type>
