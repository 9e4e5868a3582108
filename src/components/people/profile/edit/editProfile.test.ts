/*
 * Plays a profile edit in which the server drops a question between opening and saving. The first
 * save must stop and set the typed answer aside, and the second must send what is left.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Profile } from '@/services/people/profile/profile'
import type { ProfileContent } from '@/services/people/profile/records'
import { EditProfile } from './editProfile'

vi.mock('@/core/router/router', async (load) => ({ ...(await load<object>()), reloadState: () => {} }))

test('what was typed in a field that has been deleted since can be copied before the rest is saved', async () => {
  setUpPlatform()
  User.user = { id: 1, first_name: 'Alix', last_name: 'Roy', roles: [] } as unknown as UserRecord
  const [spoken, motto] = ['Langues parlées', 'Devise'].map(
    (field_name, index) => ({ id: index + 1, field_name, type: 'text', value: '' }) as ProfileContent,
  )
  vi.spyOn(User, 'readUser').mockResolvedValue(User.user)
  // The form opens with both questions, but the reading before each save finds only the first.
  vi.spyOn(Profile, 'getProfileContents').mockResolvedValue([spoken])
  const update = vi.spyOn(User, 'updateUser').mockResolvedValue(User.user)
  const send = vi.spyOn(Profile, 'updateProfileContents').mockResolvedValue([])

  EditProfile.show(Promise.resolve([spoken, motto]), Promise.resolve([])).catch(() => {}) // nothing answers it
  // show() awaits both lists before it fills the model, so the model is what to wait for.
  await vi.waitFor(() => expect(EditProfile.model).toBeTruthy())
  const [first, second] = EditProfile.model!.contents
  first.value = 'Occitan'
  second.value = 'Lentement'
  await EditProfile.save()
  // readAgain throws before saveProfile is reached.
  expect(send).not.toHaveBeenCalled()
  expect(EditProfile.model!.lost).toEqual([{ title: 'Devise', text: 'Lentement' }])

  await EditProfile.save()
  // The first save took the second question out of the contents, so nothing counts as lost now.
  expect(send.mock.lastCall).toEqual([[{ ...spoken, value: 'Occitan' }]])
  // saveProfile takes `lost` out before it sends the record.
  expect(update.mock.lastCall![0]).not.toHaveProperty('lost')
})
