/*
 * Builds the configuration that the client runs with from three inputs: the build's record, the
 * page's address and the browser's user agent. setUpPlatform passes them to computePlatform and
 * hands the result to Config. computePlatform takes the page and the user agent as arguments, but
 * asks isPhoneShell itself.
 */
import build from '@build-config'
import { detectBrowser, isPhoneShell } from './browser'
import { Config } from './config'
import type { BuildConfig, PlatformConfig } from './records'

const defaultPorts: Record<string, string> = { 'http:': '80', 'https:': '443' }

/**
 * A page on its protocol's default port has an empty `port`, which is filled in here: 'https:'
 * with '' gives an origin that ends in ':443'. For a protocol without a default, the colon is left
 * out too.
 */
export function getOrigin({ protocol, hostname, port }: Pick<Location, 'protocol' | 'hostname' | 'port'>) {
  const shownPort = port || defaultPorts[protocol]
  return `${protocol}//${hostname}${shownPort ? `:${shownPort}` : ''}`
}

/** Computed both at start-up and when an instance's record is merged in. */
export const computeLimits = (record: Partial<BuildConfig>) => ({
  maxPeopleLimit: record.max_people_limit || 20,
  facebookCostPerClick: record.facebookCostPerClick || 1.6,
  linkedInCostPerClick: record.linkedInCostPerClick || 2.5,
  twitterCostPerClick: record.twitterCostPerClick || 0.4,
  otherCostPerClick: record.otherCostPerClick || 0.5,
})

/**
 * Later spreads win: what the browser and the limits yield replaces fields of the same name in the
 * record, and the fields written out after them replace both.
 */
export function computePlatform(record: BuildConfig, page: Location, userAgent: string): PlatformConfig {
  const origin = getOrigin(page)
  // The phone application contains the client: the origin of its pages is no server.
  const isInPhone = isPhoneShell()
  // Spread after the record, so with dynamic_url the page's origin takes the place of both
  // addresses that the record names.
  const servers = record.dynamic_url && !isInPhone ? { serverUrl: origin, staticUrl: `${origin}/api/` } : {}
  const { serverUrl, socketUrl, ...rest } = { ...record, ...servers } as BuildConfig
  const staticUrl = rest.staticUrl ?? (isInPhone ? `${serverUrl}/api/` : '/api/')
  return {
    ...rest,
    ...detectBrowser(userAgent),
    ...computeLimits(record),
    serverUrl,
    staticUrl,
    ...(socketUrl && { socketUrl }),
    origin,
    hostnames: [...new Set([page.hostname, new URL(serverUrl).hostname])].filter(Boolean),
    apiUrl: `${serverUrl}/api`,
    socket: { server: `${socketUrl || serverUrl}/`, path: '/socket' },
    appSchema: record.appSchema || record.appCode,
    isPhoneShell: isInPhone,
    isMsie: false,
    hasHomepage: record.has_homepage === true,
    hide_ranking: record.hide_ranking === true,
    allow_create_account: record.allow_create_account !== false,
    IS_V5: true,
    IS_APP: true,
  }
}

/** A build with an instance chooser keeps the instance that was chosen earlier. */
export function setUpPlatform() {
  if (build.loginStateName === 'welcome' && Config.currentPlatform) return
  Config.setCurrentPlatform(computePlatform(build, location, navigator.userAgent))
}
