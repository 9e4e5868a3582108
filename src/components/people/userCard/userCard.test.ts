/*
 * Mounts the user card for an employee whose register number equals the signed-in account's id,
 * and checks that the heading shows the colleague's surname.
 */
import { createApp } from 'vue'
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import UserCard from './UserCard.vue'

test('a colleague whose entry in the staff register has the number of one’s own account keeps their name', () => {
  setUpPlatform()
  User.user = { id: 13, first_name: 'Yann', last_name: 'Le Goff', roles: ['ROLE_INTERNAL'] } as unknown as UserRecord
  // The entry's own `id` is 13, like the account above, but its account is `user_id` 14.
  const user = { id: 13, user_id: 14, first_name: 'Chloé', last_name: 'Barbier' }
  // Undefined stands for a card without a given template, so both ways of drawing it are covered.
  for (const userTemplate of ['short_user', undefined]) {
    const place = document.createElement('div')
    createApp(UserCard, { user, levelConfigs: [], isDirective: true, employee: true, userTemplate }).mount(place)
    expect(place.querySelector('h2')?.textContent).toContain('Barbier')
  }
})
