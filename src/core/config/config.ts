import build from '@build-config'
import { reactive } from 'vue'
import { later } from '@/core/later'
import { LocalStore } from '@/core/storage'
import { person } from '@/core/user/person'
import type { EmployeeConfigs, PlatformConfig } from './records'

const extensions: Record<string, string> = {
  'image/gif': 'gif',
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/tiff': 'tiff',
  'image/vnd.wap.wbmp': 'wbmp',
  'image/x-icon': 'ico',
  'image/x-jng': 'jng',
  'image/x-ms-bmp': 'bmp',
  'image/svg+xml': 'svg',
  'image/webp': 'webp',
}

class ConfigService {
  /** For browsers that need the key for a file at once: see `core/page/fileKeys`. */
  beforeOpening = () => {}

  currentPlatform: PlatformConfig | null = null
  employeeConfigs: EmployeeConfigs = []

  constructor() {
    const stored = LocalStore.get<PlatformConfig>('currentPlatform')
    if (stored) Object.assign(this, { currentPlatform: stored }, stored)
  }

  setEmployeeConfigs(configs: EmployeeConfigs) {
    this.employeeConfigs = configs
  }

  /** Every key of the record can be read on `Config` itself, also after a later record has dropped it. */
  setCurrentPlatform(platform: PlatformConfig) {
    this.currentPlatform = platform
    LocalStore.set('currentPlatform', platform)
    Object.assign(this, platform)
  }

  overrideCurrentPlatform(partial: Partial<PlatformConfig>) {
    this.setCurrentPlatform({ ...this.currentPlatform, ...partial } as PlatformConfig)
  }

  isExternalDependencyRestricted(name: string) {
    return Config.restrictedExternalDependencies?.includes(name) ?? false
  }

  isApp(codes: string | string[]) {
    return [codes].flat().some((code) => build.appCode.includes(code))
  }

  isInternalLink(address: string | URL) {
    const { hostname } = typeof address === 'string' ? this.extractParamsFromUrl(address).url : address
    const isWithin = (host: string) => hostname.endsWith(`.${host}`)
    return isWithin(build.trustedLinkDomain) || Config.hostnames.some((host) => hostname === host || isWithin(host))
  }

  /** Names and values stay as written in the address; the router decodes its own. */
  extractParamsFromUrl(address: string) {
    const url = new URL(address)
    const params: Record<string, string | undefined | (string | undefined)[]> = {}
    for (const piece of url.search.replace(/^\?/, '').split('&')) {
      const [name, value] = piece.split('=') as [string, string?]
      params[name] = Object.hasOwn(params, name) ? [params[name], value].flat() : value
    }
    return { url, pathname: url.pathname.replace(/\/{1,9}$/, ''), params }
  }

  /** Adds the key that opens the person's files, but only for the platform's own server. */
  async getUrlWithToken(address: string) {
    if (!this.isServerAddress(address)) return address
    const { token } = await person.getToken()
    return token ? `${address}${address.includes('?') ? '&' : '?'}token=${token}` : address
  }

  isServerAddress(address: string) {
    const toHref = (text: string) => (URL.canParse(text, location.href) ? new URL(text, location.href).href : '')
    return [`${Config.apiUrl}/`, Config.staticUrl].some((base) => toHref(address).startsWith(toHref(base)))
  }

  /** Opens an address the way a click on a link would; internal ones may become a state change. */
  async openUrl(address: string, target = '_blank', withToken = true) {
    const needsToken = this.isInternalLink(address) && withToken
    if (needsToken) this.beforeOpening()
    const link = document.createElement('a')
    link.href = needsToken ? await this.getUrlWithToken(address) : address
    link.target = target
    Object.assign(link.dataset, { target, isOpened: '' })
    if (target === '_blank') link.rel = 'noopener'
    document.body.append(link)
    link.click()
    later(() => link.remove())
  }

  isHttpValid(address: string) {
    return URL.canParse(address) && ['http:', 'https:'].includes(new URL(address).protocol)
  }

  getHomeStateName() {
    const { homeStateName } = Config
    return !homeStateName || homeStateName === 'posts.feed' ? this.getFeedDefaultViewState() : `auth.${homeStateName}`
  }

  getFeedDefaultView() {
    if (person.hasRole('HAS_STACKED_VIEW_DEFAULT')) return 'stacked'
    return person.hasRole('HAS_ESSENTIAL_VIEW_DEFAULT') ? 'essentials' : 'posts'
  }

  getFeedDefaultViewState() {
    return `auth.${this.getFeedDefaultView()}.feed`
  }

  hasCampaignType(type: string) {
    const codes = build.campaign_types_hidden_for?.[type]
    return !codes || !this.isApp(codes)
  }

  isAllowToUseResetPassword() {
    return isDomainAllowed(person.getUserObject()?.email)
  }

  getExtensionFromMimeType(type: string): string | undefined {
    return extensions[type]
  }
}

/** People of the barred e-mail domains recover their password elsewhere. */
export function isDomainAllowed(email?: string) {
  const barred = [Config.domain_not_allow_to_use_forgot_password ?? []].flat()
  const domain = email?.split('@')[1]?.toLowerCase()
  return !domain || !barred.some((each) => each.toLowerCase() === domain)
}

export const Config = reactive(new ConfigService()) as ConfigService & PlatformConfig
