import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.posts',
    url: '/posts?{page:int}&{openEditor:bool}',
    abstract: true,
    component: () => import('./Posts.vue'),
  },
  { name: 'auth.posts.feed', url: '', component: () => import('./feed/Feed.vue') },
]
