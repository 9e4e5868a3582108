/** The link in mails that signs somebody in: the only address below /api that is no file. */
export const mailedLink = '/api/redirect/magic/connection/mail'

/** With these begin the pages that mails, notifications and people link to. Android opens no others in the application. */
export const openedPages = [
  '/magic',
  '/redirect',
  '/reset',
  '/posts',
  '/tags',
  '/campaigns',
  '/missions',
  '/open-mission',
  '/notifications',
  '/channels',
  '/blog',
  '/helpdesk',
  '/shared/documents',
  '/slots',
  '/user',
]
