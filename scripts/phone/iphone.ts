/*
 * Fits an Xcode project that Capacitor has already made to the customer's record. The values are
 * gathered when this module loads; fitIphone writes them as property lists, then loads the project
 * itself, sets its build properties, enters the new files and commits. Info.plist is merged with
 * what it holds, while the other lists are replaced.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { customer } from './customer'
import { permissions } from './permissions'
import { loadTool } from './tools'
import { addCopiedFile, addTranslatedFile, type XcodeProject } from './xcodeFiles'

type Values = Record<string, unknown>

/** The parts that are used here of the tool's own types. */
interface Project {
  load(): Promise<void>
  commit(): Promise<void>
  ios: {
    getPbxProject(): XcodeProject
    getBuildProperty(target: null, build: null, key: string): string | undefined
    setBuildProperty(target: null, build: null, key: string, value: string): void
  }
}

const project = `${customer.folder}/ios/App`
const application = `${project}/App`
const languages = ['fr', 'en'] as const
const plist: { build(values: Values): string; parse(text: string): Values } = loadTool('plist')

/**
 * Turns the list round, to one reason for each key. Both calendar keys, for example, get the same
 * sentence.
 */
const getReasons = (language: 'fr' | 'en') =>
  Object.fromEntries(permissions.flatMap(({ iphone, [language]: reason }) => iphone.map((key) => [key, reason])))

/**
 * An empty UIBackgroundModes is written too: left out, the merge in writeFiles would keep the
 * remote-notification of an earlier run.
 */
const information = {
  CFBundleDisplayName: customer.title,
  CFBundleDevelopmentRegion: customer.language,
  CFBundleURLTypes: [{ CFBundleURLName: customer.id, CFBundleURLSchemes: [customer.scheme] }],
  UIBackgroundModes: customer.hasNotifications ? ['remote-notification'] : [],
  // For phones in other languages than those below.
  ...getReasons(customer.language === 'fr' ? 'fr' : 'en'),
}

/**
 * Spreading 0 or false adds nothing, so without hosts or notifications the key is missing
 * altogether.
 */
const entitlements = {
  ...(customer.hosts.length && {
    'com.apple.developer.associated-domains': customer.hosts.map((host) => `applinks:${host}`),
  }),
  // Xcode makes it "production" for the store.
  ...(customer.hasNotifications && { 'aps-environment': 'development' }),
}

/** Why the application reads what Apple wants to have explained. */
const privacy = {
  NSPrivacyTracking: false,
  NSPrivacyAccessedAPITypes: [
    {
      // Dates of the files that it keeps itself.
      NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryFileTimestamp',
      NSPrivacyAccessedAPITypeReasons: ['C617.1'],
    },
  ],
}

function write(name: string, values: Values) {
  writeFileSync(`${application}/${name}`, plist.build(values))
}

function writeFiles() {
  // The record's values come last and win; keys that aren't among them, such as
  // UIFileSharingEnabled added by hand, stay.
  write('Info.plist', { ...plist.parse(readFileSync(`${application}/Info.plist`, 'utf8')), ...information })
  write('App.entitlements', entitlements)
  write('PrivacyInfo.xcprivacy', privacy)
  for (const language of languages) {
    mkdirSync(`${application}/${language}.lproj`, { recursive: true })
    write(`${language}.lproj/InfoPlist.strings`, getReasons(language))
  }
}

/** Makes the Xcode project what the customer's record says. */
export async function fitIphone() {
  writeFiles()
  const { MobileProject } = loadTool('@trapezedev/project')
  const files: Project = new MobileProject('.', { ios: { path: project }, enableAndroid: false })
  await files.load()
  const { ios } = files

  const number = Number(ios.getBuildProperty(null, null, 'CURRENT_PROJECT_VERSION'))
  // As on Android, a build number that is already higher stays. Without a team in the record, the
  // one chosen in Xcode isn't touched.
  const properties = {
    MARKETING_VERSION: customer.version,
    CURRENT_PROJECT_VERSION: String(Math.max(number, customer.number)),
    CODE_SIGN_ENTITLEMENTS: 'App/App.entitlements',
    ...(customer.team && { DEVELOPMENT_TEAM: customer.team }),
  }
  for (const [key, value] of Object.entries(properties)) ios.setBuildProperty(null, null, key, value)

  // Both files are on the disk since writeFiles; here the project learns to copy them into the
  // application.
  addCopiedFile(ios.getPbxProject(), 'PrivacyInfo.xcprivacy', 'text.xml')
  addTranslatedFile(ios.getPbxProject(), 'InfoPlist.strings', languages)
  await files.commit()
}
