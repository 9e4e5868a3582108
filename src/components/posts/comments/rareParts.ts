import { definePart } from '@/components/ui/definePart'
import { afterFirstScreen } from '@/core/start/release'

export const CommentReview = definePart(() => import('./CommentReview.vue'))
export const withMenu = afterFirstScreen(() => import('./menu'))
