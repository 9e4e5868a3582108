/*
 * Runs `confirmSignOut` with the question already confirmed and a prepared answer to the logout
 * request, to check what a failed sign-out tells the person. A cut line or a 500 must return false
 * and show a toast with the words for that failure; a 401 must add no toast.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import { confirmSignOut } from './signOut'

test.each([
  ['the line is cut', () => Promise.reject(new TypeError('Failed to fetch')), 'Pas de réseau'],
  ['the server fails', refuse(500), 'Erreur'],
])('whoever signs out while %s hears that they are still signed in', async (_case, answer, words) => {
  setUpPlatform()
  Translate.texts = { ERROR_NETWORK_CONNECTION: 'Pas de réseau', ERROR_UNEXPECTED_CAUGHT: 'Erreur' }
  answerRequests({ 'POST /user/logout': answer })
  vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  const showToast = vi.spyOn(Alert, 'showToast')
  expect(await confirmSignOut()).toBe(false)
  expect(showToast).toHaveBeenCalledWith(expect.objectContaining({ text: words }))
})

test('whoever signs out of a session that has run out reads only that', async () => {
  setUpPlatform()
  answerRequests({ 'POST /user/logout': refuse(401) })
  vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  // The spy may still hold the calls of the cases above, and one of those would fail the check
  // below.
  const showToast = vi.spyOn(Alert, 'showToast').mockClear()
  await confirmSignOut()
  expect(showToast).not.toHaveBeenCalled() // the request layer tells it
})
