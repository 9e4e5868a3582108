import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { followChanges } from '@/core/changes'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { quietly } from '@/core/http'
import type { ErrorBody } from '@/core/http'
import { wait } from '@/core/later'
import { RoleStore } from '@/core/roles'
import { setFallbackState } from '@/core/router/router'
import type { LanguagesWithConfigs, PlatformSettings, TextConfig } from '@/core/settings/records'
import { AppSettings } from '@/core/settings/settings'
import { Sockets } from '@/core/sockets'
import { LastingStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { Application } from './application'

const rightsOfRule = {
  is_readable: 'READ',
  is_half_readable: 'SILENT',
  is_writable: 'WRITE',
  is_admin: 'ADMIN',
} as const

/** "<workspaceId>_READ", "_SILENT", "_WRITE" and "_ADMIN" for what the person may do there. */
function* getWorkspaceRoles({ workspaces_rules = [] }: UserRecord) {
  for (const rule of workspaces_rules)
    for (const [flag, right] of Object.entries(rightsOfRule))
      if (rule[flag as keyof typeof rightsOfRule]) yield `${rule.workspace_id}_${right}`
}

/** What people read or write. Of JSON, only a text or a number is: a list of words may be one number, and a title a year. */
const wordings = /words_|prompt|_text|title|phrase/i

function parseSetting({ name, value }: TextConfig) {
  if (typeof value !== 'string') return value
  try {
    const parsed = JSON.parse(value)
    if (!wordings.test(name) || typeof parsed === 'string') return parsed
    return typeof parsed === 'number' ? value : null
  } catch {
    return value
  }
}

const hasEnded = (failure: unknown) => [401, 418].includes((failure as ErrorBody | undefined)?.status ?? 0)

/** Prepares the client for whoever is, or isn't, signed in. */
class InitService {
  isReadyState = false
  /** A live campaign is running: screens load less, to spare the server. */
  lessXhrMode = false
  touchOrFaceIdChecking = false
  touchOrFaceIdHasFailed = false
  touchOrFaceIdHasFailedCount = 0
  private ownerCheck: Promise<boolean> | null = null
  /** When the settings last said that no live campaign runs. */
  private nothingLiveAt = 0
  /** The `User.generation` for which everything was loaded once. */
  private preparedFor: number | null = null

  isReady() {
    return this.isReadyState
  }

  /** Known from the start of the page: the first screen needn't ask. */
  isNothingLive() {
    return Date.now() - this.nothingLiveAt < 10_000
  }

  /** Returns whether the client is ready for a guarded screen. It never rejects. */
  async boot(resetSettings = false): Promise<boolean> {
    if (resetSettings) {
      AppSettings.resetCache()
      this.preparedFor = null
    }
    if (this.isLocked() && !(await this.unlock())) return false
    await this.afterBoot()
    return true
  }

  async afterBoot(): Promise<void> {
    const { generation } = User
    try {
      const { settings, user } = await (User.isLoggedIn() ? this.loadSignedIn() : this.loadSignedOut())
      // Somebody signed in or out meanwhile, so these answers are for another person.
      if (generation !== User.generation) return this.afterBoot()
      this.apply(settings, user)
    } catch (failure) {
      if (generation !== User.generation) return this.afterBoot()
      // The line was cut while the client was in use: go on with what is loaded. Screens show what they can't load.
      if (this.preparedFor === generation && !hasEnded(failure)) return
      return Session.checkConnectivity(failure as ErrorBody | undefined).catch(() => Session.softLogout())
    }
    // Nobody waits for the connection: listeners may be added before it is open.
    if (User.isLoggedIn()) Sockets.init()
  }

  /** Rewrites the roles and hands the platform's settings on to `Config`. */
  loadConfiguration(settings: PlatformSettings & Partial<LanguagesWithConfigs>, user: UserRecord | null = null) {
    // Conversations belong to their members alone: there is no chat while an administrator assists one of them.
    const hidden = User.isSwitched() && 'HAS_CHANNELS'
    const switches = settings.configs.filter(({ name, value }) => value && name !== hidden).map(({ name }) => name)
    RoleStore.replace([...(user ? [...(user.roles ?? []), ...getWorkspaceRoles(user)] : []), ...switches])
    if (user) this.correctLanguage(user, settings.enabled_languages)
    const { configsText, configsEmployee, configsSSO } = settings
    if (configsText || configsSSO) {
      const texts = (configsText ?? []).map((config) => [config.name.toLowerCase(), parseSetting(config)])
      Config.overrideCurrentPlatform({ ...Object.fromEntries(texts), ...configsSSO })
    }
    if (configsEmployee) Config.setEmployeeConfigs(configsEmployee)
  }

  acceptTouchOrFaceId() {
    this.touchOrFaceIdChecking = true
    return this.accept(Phone.checkBiometry(t('PLEASE_SCAN_FINGERPRINT')))
  }

  acceptPasscode() {
    return this.accept(Phone.checkPasscode(t('ENTER_PASSWORD')))
  }

  /** Asks for a fingerprint or face, then for the passcode. Returns whether one was accepted. */
  checkOwner() {
    this.ownerCheck ??= this.askOwner().finally(() => (this.ownerCheck = null))
    return this.ownerCheck
  }

  /** Only the phone application can ask for a fingerprint. */
  isLocked() {
    return Boolean(Config.isPhoneShell && Config.enable_touch_or_face_id && !Application.touchOrFaceIdOK)
  }

  private async askOwner() {
    try {
      await this.acceptTouchOrFaceId()
      return true
    } catch {
      await wait(1500)
    }
    try {
      await this.acceptPasscode()
      return true
    } catch {
      Alert.showToast({ text: t('SCAN_HAS_BEEN_FAILED'), duration: -1 })
      this.touchOrFaceIdHasFailed = true
      return false
    }
  }

  private async unlock() {
    if (await this.checkOwner()) return true
    if (++this.touchOrFaceIdHasFailedCount >= 2) location.reload()
    return false
  }

  private async accept(check: Promise<void>) {
    try {
      await check
      Application.touchOrFaceIdOK = true
      return { touchOrFaceIdOK: true }
    } catch (error) {
      throw new Error(`touch/face ID not ok: ${JSON.stringify(error)}`)
    }
  }

  private apply(settings: PlatformSettings & Partial<LanguagesWithConfigs>, user: UserRecord | null) {
    // Read before `loadConfiguration` replaces the roles: the switch takes effect at the next boot.
    const saysLess = !Application.disableLessXhrMode && User.userHasRole('ENABLE_LESS_XHR_MODE')
    this.loadConfiguration(settings, user)
    this.lessXhrMode = Boolean(settings.live_running && saysLess)
    this.isReadyState = true
    // Later on the settings may come from the cache.
    if (this.preparedFor !== User.generation && settings.live_running === false) this.nothingLiveAt = Date.now()
    this.preparedFor = User.generation
    setFallbackState(Config.getHomeStateName())
    const startsWithPosts = Config.getHomeStateName() === 'auth.posts.feed' && !RoleStore.has('ENABLE_LESS_XHR_MODE')
    LastingStore.set('startsWithPosts', startsWithPosts)
  }

  private async loadSignedIn() {
    const [settings, user] = await Promise.all([
      AppSettings.getLanguagesWithSettings(false, null, true),
      User.isSwitched() ? User.getSwitchedUser(true) : User.getUser(true),
      QVDevice.init(),
      Config.loginStateName === 'welcome' && import('@/core/user/welcome').then(({ Welcome }) => Welcome.getInstance()),
    ])
    return { settings, user }
  }

  private async loadSignedOut() {
    const [configs, configsText, configsEmployee, configsSSO] = await Promise.all([
      AppSettings.getSettings(),
      AppSettings.getTextConfigs(),
      AppSettings.getEmployeeConfigs(),
      AppSettings.getSSOConfigs(),
      QVDevice.init(),
    ])
    return { settings: { configs, configsText, configsEmployee, configsSSO }, user: null }
  }

  /** If the platform no longer offers the person's language, they get its first one. */
  private correctLanguage(user: UserRecord, languages: LanguagesWithConfigs['enabled_languages'] = []) {
    if (!languages.length || languages.some(({ code }) => code === user.lang)) return
    user.lang = languages[0].code
    quietly(User.updateUser({ lang: user.lang }, { mayRepeat: true })).catch(() => {})
  }
}

export const Init = reactive(new InitService()) as InitService

// Buttons such as the one for a new post follow at once, other screens with the next move.
followChanges(['rights'], () => void (User.isLoggedIn() && Init.afterBoot()))
