import type { Component } from 'vue'
import { definePart } from '@/components/ui/part/definePart'
import { firstScreen } from '@/core/firstScreen'

const loadSecond = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  definePart(() => firstScreen.then(load))

/** Parts of the card that few posts have. They load when the first one shows. */
export const PostArticle = loadSecond(() => import('./PostArticle.vue'))
export const PostFeedback = loadSecond(() => import('./PostFeedback.vue'))
export const PostPreview = loadSecond(() => import('./PostPreview.vue'))
export const PostSummary = loadSecond(() => import('./PostSummary.vue'))
export const ReviewButtons = loadSecond(() => import('./ReviewButtons.vue'))
