import build from '@build-config'
import { reactive } from 'vue'
import { later } from '@/core/later'
import { LocalStore } from '@/core/storage'
import { person } from '@/core/user/person'
import type { EmployeeConfigs, PlatformConfig } from './records'

class ConfigService {
  /** The address with which a click opens a file for this person. None when it is open, or they are told why not. */
  findFile: (address: string, savedAs?: string) => Promise<string | null> = async (address) => address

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
    const { hostname } = new URL(address)
    const isWithin = (host: string) => hostname.endsWith(`.${host}`)
    return isWithin(build.trustedLinkDomain) || Config.hostnames.some((host) => hostname === host || isWithin(host))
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

  /**
   * Opens an address the way a click on a link would; internal ones may become a state change. This is how every file of
   * the platform opens. With a name it is saved, in place of being shown.
   */
  async openUrl(address: string, target = '_blank', isFile = this.isInternalLink(address), savedAs?: string) {
    const href = isFile ? await this.findFile(address, savedAs) : address
    if (!href) return
    const link = document.createElement('a')
    link.href = href
    // The phone application hands other sites to the system, but on iPhones no new window that comes after an answer.
    link.target = Config.isPhoneShell ? '_self' : target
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
}

export const Config = reactive(new ConfigService()) as ConfigService & PlatformConfig
