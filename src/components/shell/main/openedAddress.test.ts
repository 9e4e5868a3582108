/*
 * Hands addresses to openAddress and reads the outcome from Application.isFromNotification, or
 * from the toast when the address reports a failure. The configured scheme and the two configured
 * hosts decide which addresses count as the client's own. The registered states then decide where
 * an accepted one leads.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { registerStates } from '@/core/router/states'
import { Application } from '@/core/start/application'
import { openAddress } from './openedAddress'

const screen = async () => ({ default: {} })

beforeAll(() => {
  const [serverUrl, frontUrl] = ['https://demo.quorvel.test', 'https://www.quorvel.test']
  Object.assign(Config, { appSchema: 'quorvel', serverUrl, frontUrl, loginStateName: 'login' })
  registerStates([
    { name: 'login', url: '/login', component: screen },
    { name: 'magic-redirect', url: '/magic?user_token', component: screen },
    { name: 'post', url: '/post/:id', component: screen },
  ])
})
// An address that is turned away leaves this field untouched, so the match of the row before would
// otherwise still be there.
beforeEach(() => (Application.isFromNotification = null))

// Hosts are compared whole: the fourth row names an own host only in its query and leads nowhere.
// In the last row the query decodes to "a+b==" and moves from token to user_token.
test.each([
  ['quorvel://post/5', 'post', { id: '5' }],
  ['https://demo.quorvel.test/post/5/', 'post', { id: '5' }],
  ['https://www.quorvel.test/post/5', 'post', { id: '5' }],
  ['https://elsewhere.test/post/5?from=demo.quorvel.test', undefined, {}],
  [
    'https://demo.quorvel.test/api/redirect/magic/connection/mail?token=a%2Bb%3D%3D',
    'magic-redirect',
    { user_token: 'a+b==' },
  ],
])('%s leads to %s', (address, state, params) => {
  // No await is needed, because the match is stored before openAddress first waits for anything.
  openAddress(address)
  expect(Application.isFromNotification?.state).toBe(state)
  expect(Application.isFromNotification?.params ?? {}).toMatchObject(params)
})

test('what an address says about a failure is shown as text, never as markup', () => {
  const showToast = vi.spyOn(Alert, 'showToast').mockReturnValue()
  // Reading the query already turns %3C into "<", so the escaping has to come after it.
  openAddress('quorvel://redirect?error=denied&error_description=%3Cimg%20src=x%3E')
  expect(showToast).toHaveBeenCalledWith({ title: 'denied', text: '&lt;img src=x&gt;', duration: 7000 })
})
