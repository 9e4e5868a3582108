import { execFileSync } from 'node:child_process'
import type { Plugin } from 'vite'
import { getPushScript } from '../src/core/config/pushScript.ts'
import type { BuildConfig } from '../src/core/config/records'
import { mailedLink } from './phone/openedPages.ts'

const webApplication = ({ title, theme_color, language }: BuildConfig) => ({
  name: title,
  short_name: title,
  start_url: '/',
  display: 'standalone',
  lang: language,
  background_color: '#f3f5f9',
  theme_color,
  // Browsers load the smallest icon that is large enough, at every start.
  icons: [192, 1024].map((size) => ({
    src: `/images/icon-${size}.png`,
    sizes: `${size}x${size}`,
    type: 'image/png',
  })),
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
