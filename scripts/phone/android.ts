/*
 * Fits an Android project that Capacitor has already made to the customer's record. The XML is put
 * together when this module loads, and fitAndroid writes it. The manifest and build.gradle are
 * edited in place, so additions by hand survive, while the resource files are overwritten as a
 * whole. phone.ts calls findMadeApplication first and stops if the folder holds another
 * application.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { customer } from './customer'
import { mailedLink, openedPages } from './openedPages'
import { permissions } from './permissions'

const gradle = `${customer.folder}/android/app/build.gradle`
const main = `${customer.folder}/android/app/src/main`
/**
 * The ampersand goes first, or the one that the next step writes for < would be escaped again. The
 * last step is for Android's own reading of strings: Jo's becomes Jo\'s.
 */
const escape = (text: string) =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replace(/["'\\@?]/g, '\\$&')

function change(file: string, edit: (text: string) => string) {
  writeFileSync(file, edit(readFileSync(file, 'utf8')))
}

/** Renews what stands between its two comments, at the end of an element. The rest of the file belongs to whoever wrote it. */
function renew(text: string, element: string, lines: string[]) {
  const [begin, end] = ['made by', 'end of'].map((word) => `<!-- ${word} npm run phone: ${element} -->`)
  // Takes out the block of an earlier run, so that repeated runs leave one. In a new project
  // nothing matches and the text stays as it is. The element's name in both comments keeps the
  // activity's block apart from the manifest's.
  const before = text.replace(new RegExp(` *${begin}[^]*?${end}\n`), '')
  const made = [begin, ...lines, end].map((line) => `        ${line}\n`).join('')
  // A function gives the replacement because a string would have its $ signs interpreted. It puts
  // the closing tag back with its own indentation.
  return before.replace(new RegExp(` *</${element}>`), (closing) => made + closing)
}

const opens = (attributes: string, data: string[]) => [
  `<intent-filter${attributes}>`,
  '    <action android:name="android.intent.action.VIEW" />',
  '    <category android:name="android.intent.category.DEFAULT" />',
  '    <category android:name="android.intent.category.BROWSABLE" />',
  ...data.map((value) => `    <data android:${value} />`),
  '</intent-filter>',
]

/**
 * Android combines all data of one filter, each scheme with each host and path. The customer's own
 * scheme therefore has a filter to itself, where no host narrows it. With autoVerify, Android
 * checks the assetlinks.json of the hosts, which pageFiles.ts writes. A pathPrefix of /posts also
 * covers /posts/12.
 */
const addresses = [
  ...opens('', [`scheme="${customer.scheme}"`]),
  ...(customer.hosts.length
    ? opens(' android:autoVerify="true"', [
        'scheme="https"',
        ...customer.hosts.map((host) => `host="${host}"`),
        `path="${mailedLink}"`,
        ...openedPages.map((page) => `pathPrefix="${page}"`),
      ])
    : []),
]

/**
 * Features are marked as not required, or the store would hide the application from phones without
 * a camera or GPS. From Android 11 on, an application finds others only if its queries name what
 * it looks for.
 */
const needs = [
  ...permissions.flatMap(({ android = [] }) =>
    android.map((name) => `<uses-permission android:name="android.permission.${name}" />`),
  ),
  ...permissions.flatMap(({ feature }) =>
    feature ? [`<uses-feature android:name="android.hardware.${feature}" android:required="false" />`] : [],
  ),
  '<queries>',
  '    <!-- Takes pictures and films. -->',
  '    <intent><action android:name="android.media.action.IMAGE_CAPTURE" /></intent>',
  '    <intent><action android:name="android.media.action.VIDEO_CAPTURE" /></intent>',
  '    <!-- Shortcuts lead to any application that people have. -->',
  '    <intent>',
  '        <action android:name="android.intent.action.MAIN" />',
  '        <category android:name="android.intent.category.LAUNCHER" />',
  '    </intent>',
  '</queries>',
]

/**
 * The lines go in as they are, so text from the record has to be escaped before.
 */
const resources = (lines: string[]) =>
  `<?xml version="1.0" encoding="utf-8"?>
<!-- Made by npm run phone, from the customer's record. -->
<resources>
${lines.map((line) => `    ${line}\n`).join('')}</resources>
`

const color = (name: string, value: string) => `<color name="${name}">${value}</color>`

/**
 * Keys are paths below res/ without their ending. Phones from API level 26 on take buttonBar from
 * values-v26, older ones the black of values.
 */
const values = {
  'values/strings': [
    `<string name="app_name">${escape(customer.title)}</string>`,
    `<string name="title_activity_main">${escape(customer.title)}</string>`,
    `<string name="package_name">${customer.id}</string>`,
    `<string name="custom_url_scheme">${customer.scheme}</string>`,
  ],
  'values/colors': [
    ...['colorPrimary', 'colorPrimaryDark', 'colorAccent'].map((name) => color(name, customer.color)),
    color('buttonBar', '#000000'),
  ],
  // From Android 8 on, the phone's own buttons can be dark.
  'values-v26/colors': [color('buttonBar', '#ffffff')],
  'values/styles': [
    '<style name="AppTheme" parent="Theme.AppCompat.Light.DarkActionBar">',
    '    <item name="colorPrimary">@color/colorPrimary</item>',
    '    <item name="colorPrimaryDark">@color/colorPrimaryDark</item>',
    '    <item name="colorAccent">@color/colorAccent</item>',
    '</style>',
    '<style name="AppTheme.NoActionBar" parent="Theme.AppCompat.DayNight.NoActionBar">',
    '    <item name="windowActionBar">false</item>',
    '    <item name="windowNoTitle">true</item>',
    '    <item name="android:background">@null</item>',
    '    <!-- Lies behind the clock where the page cannot reach. -->',
    '    <item name="android:windowBackground">@color/colorPrimary</item>',
    '    <item name="android:navigationBarColor">@color/buttonBar</item>',
    '</style>',
    '<style name="AppTheme.NoActionBarLaunch" parent="Theme.SplashScreen">',
    '    <item name="android:background">@drawable/splash</item>',
    '    <item name="windowSplashScreenBackground">@color/colorPrimary</item>',
    '</style>',
  ],
}

/** Which application was made here before. */
export const findMadeApplication = () =>
  existsSync(gradle) ? readFileSync(gradle, 'utf8').match(/applicationId "(.+)"/)?.[1] : undefined

/** Makes the Android project what the customer's record says. */
export function fitAndroid() {
  change(`${main}/AndroidManifest.xml`, (text) => renew(renew(text, 'activity', addresses), 'manifest', needs))
  mkdirSync(`${main}/res/values-v26`, { recursive: true })
  for (const [name, lines] of Object.entries(values)) writeFileSync(`${main}/res/${name}.xml`, resources(lines))
  // The higher versionCode wins: version 2.1.0 asks for 2010000, but 2010001 in the file stays.
  // The versionName follows package.json in any case.
  change(gradle, (text) =>
    text
      .replace(/versionCode (\d+)/, (_, number) => `versionCode ${Math.max(number, customer.number)}`)
      .replace(/versionName ".*"/, `versionName "${customer.version}"`),
  )
}
