import { firstScreen } from '@/core/firstScreen'
import { whenIdle } from '@/core/later'

export const loadForm = () => import('./CommentForm.vue')

// It is there before somebody presses, so that their first letters find it, on a slow line too.
firstScreen
  .then(() => whenIdle())
  .then(loadForm)
  .catch(() => {}) // whoever opens it is told
