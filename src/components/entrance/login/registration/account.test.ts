import { expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { LoginPage } from '@/components/entrance/login/page'
import { registerAccount } from './account'

it('leads to the mailed confirmation where only the platform asks for it, and signs nobody in before', async () => {
  Config.apiUrl = '/api'
  const requests = answerRequests({ 'POST /users/registration': {} })
  vi.spyOn(LoginPage, 'waitForReader').mockResolvedValue(true)
  RoleStore.replace(['NEED_EMAIL_VALIDATION'])
  LoginPage.enter('registration')
  await registerAccount()
  expect(requests.map(({ name }) => name)).toEqual(['POST /users/registration'])
  expect(LoginPage.currentView).toBe('confirmation')
})
