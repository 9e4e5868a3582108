import { firstScreen } from '@/core/firstScreen'
import { whenIdle } from '@/core/later'

export const loadForm = () => import('./CommentForm.vue')

// Loaded ahead of the first press, so that no letters are lost on a slow line.
firstScreen
  .then(() => whenIdle())
  .then(loadForm)
  .catch(() => {}) // opening it loads it again, and shows a failure
