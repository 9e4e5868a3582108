import { expect, test } from 'vitest'
import demo from '../config/demo'
import { writePageFiles } from './pageFiles'

test('phones trust the application that the build signs, and only builds with notifications have a worker', () => {
  const phone = { application_id: 'test.acme.app', apple_team: 'TEAM', android_certificates: ['14:6D'] }
  const files = writePageFiles({ ...demo, phone, oneSignal: { app_id: '1' }, onesignal_script_url: '/push.js' })
  const [apple] = JSON.parse(files['.well-known/apple-app-site-association']).applinks.details
  const [android] = JSON.parse(files['.well-known/assetlinks.json'])
  expect(apple.appIDs).toEqual(['TEAM.test.acme.app'])
  expect(android.target).toMatchObject({ package_name: 'test.acme.app', sha256_cert_fingerprints: ['14:6D'] })
  expect(files['OneSignalSDKWorker.js']).toBe('importScripts("/push.js")\n')

  const plain = writePageFiles(demo)
  expect(plain).not.toHaveProperty('OneSignalSDKWorker.js')
  expect(JSON.parse(plain['.well-known/assetlinks.json'])).toEqual([])
})
