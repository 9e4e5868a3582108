/*
 * Checks each reason for a mailed confirmation without the other: the platform's switch with an
 * ordinary type, then "email_only" with no switch at all. In both cases the registration has to be
 * the only request.
 */
import { expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { LoginPage } from '@/components/entrance/login/page'
import { registerAccount } from './account'

it.each([
  ['the platform asks for it', ['NEED_EMAIL_VALIDATION'], 'matricule'],
  ['somebody has shown nothing but an address', [], 'email_only'],
])('leads to the mailed confirmation where only %s, and signs nobody in before', async (_, roles, type) => {
  Config.apiUrl = '/api'
  const requests = answerRequests({ 'POST /users/registration': {} })
  // Skips the pause for reading and answers as if the visitor had stayed.
  vi.spyOn(LoginPage, 'waitForReader').mockResolvedValue(true)
  RoleStore.replace(roles)
  LoginPage.enter('registration')
  LoginPage.user.registration_type = type
  await registerAccount()
  expect(requests.map(({ name }) => name)).toEqual(['POST /users/registration'])
  expect(LoginPage.currentView).toBe('confirmation')
})
