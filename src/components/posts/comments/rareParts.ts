import { h } from 'vue'
import { definePart } from '@/components/ui/definePart'
import { afterFirstScreen } from '@/core/page/release'

/** Few comments have files. The place of a picture is kept while this loads. */
export const CommentFiles = definePart(() => import('./CommentFiles.vue'), {
  placeholder: () => h('div', { style: { maxWidth: '420px', aspectRatio: 16 / 9 } }),
})
export const CommentReview = definePart(() => import('./CommentReview.vue'))
export const withMenu = afterFirstScreen(() => import('./menu'))
