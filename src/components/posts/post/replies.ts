import type { Comment } from '@/services/comments/records'
import type { Card } from './card'

/** After the reader has commented on the post; the status is the one that they chose with it. */
export function addReply(_card: Card, _comment: Comment, _statusId?: number | null) {}
