import { ofPerson } from '@/core/user/person'
import type { Card } from './card'

/** The cards of which the screen shows a part. Each change is told as "posts:seen". */
export const cardsInView = ofPerson(new Set<Card>())

export const isInView = (postId: number) => [...cardsInView].some(({ post }) => Number(post.id) === Number(postId))
