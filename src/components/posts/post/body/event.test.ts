/*
 * Checks the notes handed to the phone's calendar: the organizer, then the comment without tags,
 * its entities decoded and each link followed by its address.
 */
import { expect, it, vi } from 'vitest'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import type { Post } from '@/services/posts/records'
import { downloadEvent } from './event'

it("tells a phone's calendar where the links of an event lead", async () => {
  // Without a phone's platform the event would open as a file and `add` would never be called.
  QVDevice.getDevice().platform = 'ios'
  const add = vi.spyOn(Phone, 'addCalendarEvent').mockResolvedValue()
  const comment = '<p>R&amp;D</p><p><a href="https://a.test/?b=1&amp;c=2">Rejoindre</a></p>'
  const event = { title: 'Réunion', organizer: 'Zoé', comment, dateStart: '2027-01-04', dateEnd: '2027-01-05' }
  await downloadEvent({ id: 1, event } as Post)
  expect(add.mock.lastCall?.[0].notes).toMatch(/Zoé\n\nR&D\nRejoindre \(https:\/\/a\.test\/\?b=1&c=2\)$/)
})
