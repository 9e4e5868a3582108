import { defineAsyncComponent } from 'vue'

/** Parts of the card that few posts have. They load when the first one shows. */
export const PostArticle = defineAsyncComponent(() => import('./PostArticle.vue'))
export const PostFeedback = defineAsyncComponent(() => import('./PostFeedback.vue'))
export const PostPreview = defineAsyncComponent(() => import('./PostPreview.vue'))
export const PostSummary = defineAsyncComponent(() => import('./PostSummary.vue'))
export const ReviewButtons = defineAsyncComponent(() => import('./ReviewButtons.vue'))
