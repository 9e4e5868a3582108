/**
 * What people begin with: the modules of `src/` whose code, with all that they import, is packed into the first files.
 * A name is that of a file of the build. A module belongs to the first that needs it.
 */
export const firstFiles = {
  start: ['main.ts'],
  // What follows any first screen asks whether the page is quiet: it would load the feed's files for that.
  signIn: ['components/entrance/login/Login.vue', 'core/page/quiet.ts'],
  // Visitors come to read an article, which needs little of the feed's code.
  article: [
    'components/shell/Public.vue',
    'components/knowledge/blog/frame/screen.ts',
    'components/knowledge/blog/article/screen.ts',
  ],
  // These two import half of the code that the feed needs.
  parts: ['components/shell/auth/Auth.vue', 'components/posts/comments/CommentList.vue'],
  feed: ['components/posts/screen.ts', 'components/posts/feed/screen.ts'],
  // Right after the first screen, whichever it is.
  afterwards: [
    'core/start/afterwards.ts',
    'core/sending/delivery.ts',
    'core/translations/otherTexts.ts',
    'components/shell/auth/returning.ts',
    'services/askIfMissed.ts',
    'services/reactions/likes.ts',
  ],
  alerts: ['components/ui/alert/AlertLayer.vue', 'components/shell/main/ReleaseBanner.vue'],
  // Loaded after the first screen, whichever it is.
  areas: [
    'components/areas.ts',
    'components/shell/main/GlobalDialogs.vue',
    'components/ui/alert/ActionSheet.vue', // also opens without a line
    'components/entrance/homeScreen/HomeScreenDialog.vue',
    'components/posts/usersLike/usersLike.ts',
    'components/shell/auth/returning.ts',
    'core/start/afterwards.ts',
    'components/knowledge/resources/picker/SelectSharedDocumentsDialog.vue',
    'services/search/matching.ts',
    'services/chat/channels.ts', // the bar counts the unread ones
    'services/posts/listNews.ts',
  ],
}

/** How heavy a page may be, in kB: the start and its screens. */
export const budgets = [
  { name: 'sign-in', limit: 114, files: ['start', 'signIn'] },
  // All of it draws the frame and the first posts, with the comments that were begun there: what came later would push
  // down what somebody is about to press. So a new feature has room here, and needn't shorten what others have written.
  { name: 'news feed', limit: 193, files: ['start', 'feed'] },
]
