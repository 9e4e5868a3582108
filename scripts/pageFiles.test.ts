/*
 * Calls the functions behind the page's Vite plugins directly, so no build has to run. The tests
 * spread a record into a new object and change only that, which leaves demo and example as they
 * are for the other test. The demo record also serves as the customer without notifications and
 * without Android certificates.
 */
import { expect, test } from 'vitest'
import demo from '../config/demo'
import example from '../config/example'
import { customerPage, findMissingPictures, writePageFiles } from './pageFiles'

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

test('a customer’s pages and home screens show their own pictures, and none of the demonstration’s', () => {
  const record = { ...example, favicon: '/acme.ico', icon_url: '/images/acme.png' }
  expect(findMissingPictures(record)).toContain('/acme.ico')
  expect(findMissingPictures(demo)).toEqual([])
  const { icons } = JSON.parse(writePageFiles(record)['manifest.webmanifest'])
  // The example record has no small_icon_url, so the entry for 192 is dropped and only the one for
  // 1024 is left.
  expect(icons).toEqual([{ src: '/images/acme.png', sizes: '1024x1024', type: 'image/png' }])
  // Vite's type also allows an object for this hook and passes a second argument; the plugin has a
  // plain function that needs the text alone.
  const write = customerPage(record).transformIndexHtml as unknown as (html: string) => {
    html: string
    tags: { attrs: object }[]
  }
  const { html, tags } = write('<title>%TITLE%</title>')
  expect([html, tags.map(({ attrs }) => attrs)]).toEqual([
    '<title>Acme</title>',
    [
      { rel: 'icon', href: '/acme.ico' },
      { rel: 'apple-touch-icon', href: '/images/acme.png' },
    ],
  ])
})
