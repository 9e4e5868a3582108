import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'
import { getAccent } from '../src/core/accent.ts'
import { getPushScript } from '../src/core/config/pushScript.ts'
import type { BuildConfig } from '../src/core/config/records'
import { mailedLink } from './phone/openedPages.ts'

const webApplication = ({ title, theme_color, language, icon_url, small_icon_url }: BuildConfig) => ({
  name: title,
  short_name: title,
  start_url: '/',
  display: 'standalone',
  lang: language,
  background_color: '#f3f5f9',
  theme_color,
  icons: Object.entries({ 192: small_icon_url, 1024: icon_url }).flatMap(([size, src]) =>
    src ? { src, sizes: `${size}x${size}`, type: 'image/png' } : [],
  ),
})

/** iPhones open these pages in the phone application. Addresses below /api are files, except one. */
const appleAssociation = ({ phone }: BuildConfig) => ({
  applinks: {
    details: [
      {
        appIDs: phone?.apple_team ? [`${phone.apple_team}.${phone.application_id}`] : [],
        components: [{ '/': mailedLink }, { '/': '/api/*', exclude: true }, { '/': '*' }],
      },
    ],
  },
})

/** Android reads here which application it may trust; the application itself lists the pages that it opens. */
const androidAssociation = ({ phone }: BuildConfig) =>
  phone?.android_certificates
    ? [
        {
          relation: ['delegate_permission/common.handle_all_urls'],
          target: {
            namespace: 'android_app',
            package_name: phone.application_id,
            sha256_cert_fingerprints: phone.android_certificates,
          },
        },
      ]
    : []

/** Files that browsers, phones and the push service expect beside the page, with the names of the customer's build. */
export function writePageFiles(build: BuildConfig) {
  const files: Record<string, string> = {
    'manifest.webmanifest': JSON.stringify(webApplication(build)),
    '.well-known/apple-app-site-association': JSON.stringify(appleAssociation(build)),
    '.well-known/assetlinks.json': JSON.stringify(androidAssociation(build)),
  }
  if (build.oneSignal) files['OneSignalSDKWorker.js'] = `importScripts(${JSON.stringify(getPushScript(build))})\n`
  return files
}

export const pageFiles = (build: BuildConfig): Plugin => ({
  name: 'page-files',
  generateBundle() {
    for (const [fileName, source] of Object.entries(writePageFiles(build)))
      this.emitFile({ type: 'asset', fileName, source })
  },
  configureServer({ middlewares }) {
    middlewares.use((request, response, next) => {
      const file = writePageFiles(build)[request.url?.slice(1) ?? '']
      if (file) response.end(file)
      else next()
    })
  },
})

/** The customer's pictures that their record names, and that aren't there. */
export const findMissingPictures = (build: BuildConfig) =>
  ['logo_url', 'logo_login_url', 'favicon', 'icon_url', 'small_icon_url', 'splash_url']
    .map((name) => build[name])
    .filter((path) => typeof path === 'string' && path.startsWith('/') && !existsSync(`public${path}`))

/** Writes the customer's title, colour and pictures into the page. */
export const customerPage = (build: BuildConfig): Plugin => ({
  name: 'customer-page',
  buildStart() {
    const missing = findMissingPictures(build)
    if (missing.length)
      this.error(`The record in config/ names pictures that aren't below public/: ${missing.join(', ')}`)
  },
  transformIndexHtml: (html) => ({
    html: html.replaceAll('%TITLE%', build.title).replaceAll('%THEME_COLOR%', getAccent(build.theme_color)['--accent']),
    tags: Object.entries({
      icon: build.favicon,
      'apple-touch-icon': build.icon_url,
      'apple-touch-startup-image': build.splash_url,
    }).flatMap(([rel, href]) => (href ? { tag: 'link', attrs: { rel, href }, injectTo: 'head' as const } : [])),
  }),
})

/** Puts the customer's colour and its tones into the tokens. */
export const customerColors = ({ theme_color }: BuildConfig): Plugin => ({
  name: 'customer-colors',
  enforce: 'pre',
  transform: {
    filter: { id: /\/tokens\.css$/ },
    handler: (styles) =>
      Object.entries(getAccent(theme_color)).reduce(
        (written, [name, color]) => written.replace(new RegExp(`(?<=\\s${name}: )[^;]+`), color),
        styles,
      ),
  },
})

const git = (...words: string[]) => {
  try {
    return execFileSync('git', words, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  } catch {
    return undefined // built from a copy without its history
  }
}

/** Tells whoever looks after the platform which build its people have, and open windows that there is a newer one. */
export const versionFile = (buildId: string): Plugin => ({
  name: 'version-file',
  generateBundle() {
    const source = JSON.stringify({
      build_id: buildId,
      job_started_at: new Date().toISOString(),
      job_id: process.env.BUILD_JOB_ID,
      commit_hash: git('rev-parse', '--short=12', 'HEAD'),
      project_path: process.env.BUILD_PROJECT_PATH,
    })
    this.emitFile({ type: 'asset', fileName: 'version.json', source })
  },
})
