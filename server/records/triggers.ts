import type { Server } from '../server'
import type { Entity } from '../store'
import type { Post } from './posts'

/** Tags posts by themselves as they come out. */
export interface StoredTrigger extends Entity {
  id: number
  name: string
  enabled: boolean
  tagIds: number[]
  categoryIds: number[]
  workspaceIds: number[]
  folderIds: number[]
  answers: { id: number; inputId: number; value: string }[]
}

export const triggersOf = ({ store }: Server) => store.collection<StoredTrigger>('triggers')

type Target = Pick<Post, 'workspaceId' | 'folderId' | 'answers'> & { categoryId: number }

/**
 * A post lies in one of the places, and has one of the answers. What a trigger doesn't ask for doesn't matter, but one
 * that asks for nothing tags nothing.
 */
export function isMeant({ categoryIds, workspaceIds, folderIds, answers }: StoredTrigger, post: Target) {
  const hasPlaces = categoryIds.length + workspaceIds.length + folderIds.length > 0
  const isThere =
    categoryIds.includes(post.categoryId) ||
    workspaceIds.includes(post.workspaceId) ||
    folderIds.includes(post.folderId ?? 0)
  const isAnswered = answers.some(({ inputId, value }) =>
    post.answers.some((answer) => answer.inputId === inputId && answer.text === value),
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
