import type { Trigger } from '../../src/services/posts/triggers/records'
import type { Server } from '../server'
import type { Entity, New } from '../store'
import { allAnswers } from './postAnswers'
import type { Post } from './posts'

/** A rule that adds tags to posts when they are published. */
export interface StoredTrigger extends Entity {
  id: number
  name: string
  enabled: boolean
  tagIds: number[]
  categoryIds: number[]
  workspaceIds: number[]
  folderIds: number[]
  answers: { id: number; inputId: number; value: string }[]
  /** As it was when somebody last saved it: what has been deleted since is told by the name it had. */
  saved?: Trigger
}

export const triggersOf = ({ store }: Server) => store.collection<StoredTrigger>('triggers')

/** Tags that have been deleted are left out. Conditions stay: without them, the rule would tag more posts. */
export function describeTrigger({ posts, workspaces }: Server, trigger: StoredTrigger) {
  const { id, name, enabled, tagIds, categoryIds, workspaceIds, folderIds, answers, saved } = trigger
  type Named = { id: number; name: string }
  const pick = (ids: number[], get: (id: number) => Named | undefined, before: Named[] = []): Named[] =>
    ids.map((each) => ({ id: each, name: (get(each) ?? before.find((one) => one.id === each))?.name ?? '' }))
  const describeFolder = (folderId: number) => {
    const folder = workspaces.folders.get(folderId)
    if (!folder) return saved?.folders?.find((each) => each.id === folderId) ?? { id: folderId, name: '' }
    return { id: folderId, name: folder.name, workspace_name: workspaces.all.get(folder.workspaceId)?.name }
  }
  const describeInput = (inputId: number) => {
    for (const { id: formId, name: formName, workspace_form_inputs: inputs } of workspaces.forms.all()) {
      const input = inputs.find((each) => each.id === inputId)
      if (input) return { id: inputId, label: input.label, workspaceForm: { id: formId, name: formName } }
    }
    const before = saved?.triggerWorkspaceInputs?.find(({ workspaceFormInput }) => workspaceFormInput.id === inputId)
    return before?.workspaceFormInput ?? { id: inputId, label: '', workspaceForm: { id: 0 } }
  }
  return {
    id,
    name,
    enabled,
    tags: pick(
      tagIds.filter((each) => posts.tags.get(each)),
      (each) => posts.tags.get(each),
    ),
    categories: pick(categoryIds, (each) => workspaces.categories.get(each), saved?.categories),
    workspaces: pick(workspaceIds, (each) => workspaces.all.get(each), saved?.workspaces),
    folders: folderIds.map(describeFolder),
    triggerWorkspaceInputs: answers.map(({ inputId, value, id: answerId }) => ({
      id: answerId,
      workspaceFormInputValue: value,
      workspaceFormInput: describeInput(inputId),
    })),
  } satisfies Trigger
}

/** Adds a rule, or replaces the one with its id. */
export function saveTrigger(server: Server, trigger: New<StoredTrigger>) {
  const triggers = triggersOf(server)
  const saved = triggers.get(trigger.id)?.saved
  const stored = triggers.insert({ ...trigger, saved })
  stored.saved = describeTrigger(server, stored)
  triggers.update(stored.id)
  return stored.saved
}

type Target = Pick<Post, 'workspaceId' | 'folderId' | 'answers'> & { categoryId: number }

/**
 * A post must be in one of the places and have one of the answers. A rule without places or without answers ignores
 * that condition. One without any condition matches no post.
 */
export function isMeant({ categoryIds, workspaceIds, folderIds, answers }: StoredTrigger, post: Target) {
  const hasPlaces = categoryIds.length + workspaceIds.length + folderIds.length > 0
  const isThere =
    categoryIds.includes(post.categoryId) ||
    workspaceIds.includes(post.workspaceId) ||
    folderIds.includes(post.folderId ?? 0)
  const isAnswered = answers.some(({ inputId, value }) =>
    allAnswers(post).some((answer) => answer.inputId === inputId && answer.text === value),
  )
  return (hasPlaces || answers.length > 0) && (!hasPlaces || isThere) && (!answers.length || isAnswered)
}

export function tagByTriggers(server: Server, post: Post) {
  const { posts } = server
  const { categoryId } = posts.workspaceOf(post)
  const meant = triggersOf(server).filter((trigger) => trigger.enabled && isMeant(trigger, { ...post, categoryId }))
  const tagIds = [...new Set([...post.tagIds, ...meant.flatMap((trigger) => trigger.tagIds)])]
  if (tagIds.length > post.tagIds.length)
    posts.all.update(post.id, { tagIds: tagIds.filter((id) => posts.tags.get(id)) })
}
