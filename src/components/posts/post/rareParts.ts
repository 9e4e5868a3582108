import { defineAsyncComponent, type AsyncComponentLoader } from 'vue'
import { firstScreen } from '@/core/firstScreen'

const loadSecond = (load: AsyncComponentLoader) => defineAsyncComponent(() => firstScreen.then(load))

/** Parts of the card that few posts have. They load when the first one shows. */
export const PostArticle = loadSecond(() => import('./PostArticle.vue'))
export const PostFeedback = loadSecond(() => import('./PostFeedback.vue'))
export const PostPreview = loadSecond(() => import('./PostPreview.vue'))
export const PostSummary = loadSecond(() => import('./PostSummary.vue'))
export const ReviewButtons = loadSecond(() => import('./ReviewButtons.vue'))
