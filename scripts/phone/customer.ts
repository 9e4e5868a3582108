import { readFileSync } from 'node:fs'
import { runnerImport } from 'vite'
import type { BuildConfig } from '../../src/core/config/records'

const name = process.env.QUORVEL_BUILD ?? 'demo'
const file = `./config/${name}.ts`
const record = (await runnerImport<{ default: BuildConfig }>(file)).module.default
const { phone, oneSignal } = record
if (!phone) throw new Error(`${file} names no phone application`)

/** Mails lead to the server, what people copy to the pages. Phones trust no address without a certificate. */
const addresses = [record.serverUrl, record.frontUrl].flatMap((address) => (address ? new URL(address) : []))
const { version } = JSON.parse(readFileSync('package.json', 'utf8')) as { version: string }

/** The customer's phone application, as the record in config/ describes it. */
export const customer = {
  folder: `phone/${name}`,
  id: phone.application_id,
  title: record.title,
  color: record.theme_color,
  language: record.language,
  picture: `public${phone.icon_url ?? record.icon_url ?? '/images/icon-1024.png'}`,
  version,
  /** Stores want a higher number with each upload. There is room for 99 of one version. */
  number: version.split('.').reduce((sum, part) => sum * 100 + parseInt(part), 0) * 100,
  scheme: record.appSchema || record.appCode,
  /** Whose addresses open the application. */
  hosts: [...new Set(addresses.filter(({ protocol }) => protocol === 'https:').map(({ hostname }) => hostname))],
  team: phone.apple_team,
  hasNotifications: Boolean(oneSignal),
}
