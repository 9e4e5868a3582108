/*
 * Checks what getSign gives for notifications that have no image: the letters of a campaign type
 * or an icon, down to 'alarm-bell' when nothing else in the notification decides.
 */
import { expect, test } from 'vitest'
import type { Notification } from '@/services/notifications/records'
import { getSign } from './pictures'

test.each<[Partial<Notification>, object]>([
  [{ type: 'recruitingSubmitComment' }, { text: 'QT' }],
  [{ type: 'socialrecruiting' }, { text: 'QT' }],
  [{ type: 'sponsorship' }, { icon: 'award-trophy' }],
  [{ type: 'slot_reminder' }, { icon: 'calendar' }],
  [{ blogArticleId: 2, articleType: 'podcast' }, { icon: 'audio-file' }],
  [{}, { icon: 'alarm-bell' }],
])('without a picture, %j has its sign', (notice, sign) => expect(getSign(notice as Notification)).toMatchObject(sign))
