import type { Server } from '../server'
import type { Entity } from '../store'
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
}

export const triggersOf = ({ store }: Server) => store.collection<StoredTrigger>('triggers')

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
