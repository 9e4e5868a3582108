import { definePart } from '@/components/ui/definePart'
import { afterFirstScreen } from '@/core/page/release'

export const CommentReview = definePart(() => import('./CommentReview.vue'))
export const withMenu = afterFirstScreen(() => import('./menu'))
