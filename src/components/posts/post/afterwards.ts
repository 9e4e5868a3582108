// What a card needs only once the first posts show.
import './live'

export { showLikers, showReactors } from './actions/likers'
export { showActions } from './actions/menu'
export { downloadEvent } from './body/event'
export { choosePostStatus, editPostStatus } from './status/statuses'
export { follow } from '@/services/posts/actions'
export { complete } from '@/services/posts/comments/completions'
export { react } from '@/services/reactions/react'
export { toggleLike } from '@/services/reactions/likes'
