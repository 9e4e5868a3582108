/*
 * Runs the phone script in a temporary folder and checks the projects that it writes there.
 * beforeAll makes them once, for version 2.1.0, and the tests after it only read. The last test
 * edits the projects and runs the script again with other records, so it has to stay last. Each
 * run is a process of its own, because customer.ts reads the environment, the record and
 * package.json when it loads.
 */
import { execFileSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test } from 'vitest'
import demo from '../../config/demo'
import { waits } from '../waits.mjs'
import { openedPages } from './openedPages'
import { loadTool } from './tools'

const root = join(import.meta.dirname, '../..')
const folder = mkdtempSync(join(tmpdir(), 'phone-'))
const read = (file: string) => readFileSync(join(folder, 'phone/acme', file), 'utf8')
const android = (file: string) => read(`android/app/src/main/${file}`)
const iphone = (file: string) => loadTool('plist').parse(read(`ios/App/App/${file}`))

/**
 * The ampersand in the title tests the escaping, and the two https addresses become the hosts that
 * open the application.
 */
const acme = {
  ...demo,
  title: 'Acme & Söhne',
  theme_color: '#0f8a5f',
  appSchema: 'acme',
  serverUrl: 'https://api.acme.test',
  frontUrl: 'https://www.acme.test',
  phone: { application_id: 'test.acme.app', apple_team: 'A1B2C3D4E5' },
  oneSignal: { app_id: '1' },
}

/** Makes the projects as a customer does, from a folder that holds no more than this needs. */
function run(record: object, version: string) {
  // JSON leaves out keys that are undefined, so a record with oneSignal: undefined arrives without
  // notifications.
  writeFileSync(join(folder, 'config/acme.ts'), `export default ${JSON.stringify(record)}`)
  const own = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ ...own, version }))
  const command = ['node_modules/tsx/dist/cli.mjs', 'scripts/phone/phone.ts']
  const env = { ...process.env, QUORVEL_BUILD: 'acme' }
  // With pipes, what the script writes to stderr becomes part of the error's message, which the
  // last test looks at.
  execFileSync(process.execPath, command, { cwd: folder, env, stdio: 'pipe' })
}

beforeAll(() => {
  // These are only read and can be links. The folders config and dist and the file package.json
  // are made here, since the test writes its own content there.
  for (const name of ['node_modules', 'public', 'scripts', 'src']) symlinkSync(join(root, name), join(folder, name))
  for (const name of ['capacitor.config.ts', 'tsconfig.json']) cpSync(join(root, name), join(folder, name))
  for (const name of ['config', 'dist']) mkdirSync(join(folder, name))
  // No client has to be built first: one bare page is enough.
  writeFileSync(join(folder, 'dist/index.html'), '<html><head></head></html>')
  run(acme, '2.1.0')
}, waits.journey)

// Removes the links themselves, not the folders that they lead to.
afterAll(() => rmSync(folder, { recursive: true }))

test('Android lets the application do what it offers, and opens the platform’s addresses in it', () => {
  const manifest = android('AndroidManifest.xml')
  const getAll = (pattern: RegExp) => Array.from(manifest.matchAll(pattern), ([, value]) => value)
  // The list is exact, so a new permission has to be added here too. INTERNET isn't in
  // permissions.ts; the project brings it along.
  expect(getAll(/uses-permission android:name="android\.permission\.(\w+)"/g).sort()).toEqual([
    'ACCESS_COARSE_LOCATION',
    'ACCESS_FINE_LOCATION',
    'CAMERA',
    'INTERNET',
    'READ_CALENDAR',
    'WRITE_CALENDAR',
  ])
  const [queries] = getAll(/<queries>([^]*)<\/queries>/g)
  for (const asked of ['IMAGE_CAPTURE', 'VIDEO_CAPTURE', 'category.LAUNCHER']) expect(queries).toContain(asked)
  // The order is that of the filters: the own scheme first, then https with the server's host
  // before that of the pages.
  expect(getAll(/android:(?:scheme|host)="(.+?)"/g)).toEqual(['acme', 'https', 'api.acme.test', 'www.acme.test'])
  expect(getAll(/android:path="(.+?)"/g)).toEqual(['/api/redirect/magic/connection/mail'])
  expect(getAll(/android:pathPrefix="(.+?)"/g)).toEqual(expect.arrayContaining(['/posts', '/open-mission', '/reset']))
  expect(Number(read('android/variables.gradle').match(/targetSdkVersion = (\d+)/)![1])).toBeGreaterThanOrEqual(36)
})

test('iPhones give a reason for all that they ask, and open the platform’s addresses in the application', () => {
  const information = iphone('Info.plist')
  const french = iphone('fr.lproj/InfoPlist.strings')
  const english = iphone('en.lproj/InfoPlist.strings')
  // The French reasons are expected in Info.plist because the demo's language is French.
  expect(information).toMatchObject({
    ...french,
    CFBundleURLTypes: [{ CFBundleURLSchemes: ['acme'] }],
    UIBackgroundModes: ['remote-notification'],
    UIApplicationSceneManifest: {}, // without it, newer Xcodes make applications that end at their start
  })
  expect(Object.keys(english)).toEqual(Object.keys(french))
  // The order is that of the list in permissions.ts, so moving an entry there fails here.
  expect(Object.keys(french).join()).toMatch(/FaceID.*Calendars.*Location.*Camera.*Microphone.*PhotoLibrary/)
  expect(french.NSFaceIDUsageDescription).not.toBe(english.NSFaceIDUsageDescription)
  expect(iphone('App.entitlements')).toEqual({
    'com.apple.developer.associated-domains': ['applinks:api.acme.test', 'applinks:www.acme.test'],
    'aps-environment': 'development',
  })
  // The plugin for notifications is part of the project only if the record has oneSignal; the last
  // test checks the opposite.
  expect(read('ios/App/CapApp-SPM/Package.swift')).toContain('onesignal')
  expect(JSON.stringify(iphone('PrivacyInfo.xcprivacy'))).toContain('CategoryFileTimestamp')
  const project = read('ios/App/App.xcodeproj/project.pbxproj')
  for (const copied of ['PrivacyInfo.xcprivacy in Resources', 'InfoPlist.strings in Resources'])
    expect(project).toContain(copied)
  expect(project).toContain('DEVELOPMENT_TEAM = A1B2C3D4E5')
})

test('both carry the customer’s name, colour, picture and version', () => {
  // This file is read as text and shows the escaped ampersand, while the plist below is parsed and
  // gives the plain title.
  expect(android('res/values/strings.xml')).toContain('>Acme &amp; Söhne<')
  expect(iphone('Info.plist').CFBundleDisplayName).toBe('Acme & Söhne')
  expect(android('res/values/colors.xml')).toContain('#0f8a5f')
  // Each part of 2.1.0 gets two digits: 2, then 201, then 20100. Two more for uploads of the same
  // version make 2010000.
  expect(read('android/app/build.gradle')).toMatch(/versionCode 2010000\s+versionName "2\.1\.0"/)
  expect(read('ios/App/App.xcodeproj/project.pbxproj')).toContain('MARKETING_VERSION = 2.1.0;')
})

test('icon and first screen show the customer’s picture on their colour', async () => {
  // Draws the picture unscaled on a canvas of one pixel, which keeps only its top left corner. The
  // slice drops the opacity.
  const getCorner = async (file: string) => {
    const context = createCanvas(1, 1).getContext('2d')
    context.drawImage(await loadImage(join(folder, 'phone/acme', file)), 0, 0)
    return [...context.getImageData(0, 0, 1, 1).data.slice(0, 3)]
  }
  const pictures = 'ios/App/App/Assets.xcassets'
  // The picture fills the icon up to its corner, so its own blue shows there. The first screens
  // show the record's #0f8a5f, which is 15, 138, 95.
  expect(await getCorner(`${pictures}/AppIcon.appiconset/AppIcon-512@2x.png`)).toEqual([47, 91, 215])
  expect(await getCorner(`${pictures}/Splash.imageset/Default@1x~universal~anyany.png`)).toEqual([15, 138, 95])
  expect(await getCorner('android/app/src/main/res/drawable/splash.png')).toEqual([15, 138, 95])
})

test('each page that opens in the application is one of the client’s', () => {
  const source = join(root, 'src')
  const files = readdirSync(source, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.ts'))
  const code = files.map((file) => readFileSync(join(source, file), 'utf8')).join()
  // Finds the routes by their text: a url: followed by a quoted address that begins with a slash.
  const addresses = Array.from(code.matchAll(/\burl: ['`](\/[^'`]+)/g), ([, address]) => address)
  // The word boundary asks for the whole name: /user/:id would do for /user, but /users would not.
  for (const page of openedPages) expect(addresses).toContainEqual(expect.stringMatching(new RegExp(`^${page}\\b`)))
})

test(
  'renewing keeps what was added by hand, and never makes another application of it',
  () => {
    const change = (file: string, from: string | RegExp, to: string) =>
      writeFileSync(join(folder, 'phone/acme', file), read(file).replace(from, to))
    const ownPermission = '<uses-permission android:name="android.permission.NFC" />'
    // Lands behind the closing comment of the made block, where renew doesn't reach.
    change('android/app/src/main/AndroidManifest.xml', '</manifest>', `${ownPermission}</manifest>`)
    // One more than version 2.1.0 asks for, so the next run has to keep it.
    change('android/app/build.gradle', '2010000', '2010001')
    change('ios/App/App/Info.plist', '<key>CFBundleName<', '<key>UIFileSharingEnabled</key><true/><key>CFBundleName<')

    run({ ...acme, title: 'Acme', appSchema: 'acme2', oneSignal: undefined }, '2.1.0')
    const manifest = android('AndroidManifest.xml')
    expect(manifest).toContain(ownPermission)
    // The pattern fits the old scheme as well; a single match proves that the block was replaced
    // and not added a second time.
    expect(manifest.match(/android:scheme="acme\d?"/g)).toEqual(['android:scheme="acme2"'])
    expect(read('android/app/build.gradle')).toContain('versionCode 2010001')
    expect(iphone('Info.plist')).toMatchObject({ UIFileSharingEnabled: true, CFBundleDisplayName: 'Acme' })

    expect(read('ios/App/CapApp-SPM/Package.swift')).not.toContain('onesignal')
    expect(iphone('App.entitlements')).not.toHaveProperty('aps-environment')

    // The id in build.gradle is still test.acme.app, so phone.ts ends with an error before it
    // changes anything.
    const other = { ...acme, phone: { application_id: 'test.other.app' } }
    expect(() => run(other, '2.1.0')).toThrow('phone/acme holds the application test.acme.app')
  },
  waits.journey,
)
