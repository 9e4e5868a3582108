import { askAhead, isReturn } from '@/core/start/ahead'

// The first thing that runs: what everybody who is signed in needs is on its way before the rest has set itself up.
if (isReturn) {
  askAhead()
  import('@/components/auth/Auth.vue').catch(() => {}) // tried again, and told, on the way there
}
