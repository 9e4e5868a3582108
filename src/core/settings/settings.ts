import { beyond } from '@/core/sending/beyond'
import { getCache } from '@/core/cache'
import type { EmployeeConfigs } from '@/core/config/records'
import { apiPath, Http, type ReadOptions, type RequestOptions } from '@/core/http'
import type { SettingsGroup } from './catalogue/records'
import { flagsShape, settingsShape, textsShape, type ConfigFlag, type SsoConfigs, type TextConfig } from './records'

/** People turn settings back and forth. */
const write = { changes: ['settings', 'user'], doubles: false } satisfies RequestOptions

/**
 * The platform's settings and each user's own choices among them. Those that are no switch or text of the catalogue:
 * `admin/settings/blocks`.
 */
class AppSettingsService {
  /** What the settings screens show; filled by `init`. */
  settings: SettingsGroup[] = []
  private cache = getCache('settings')

  /** Builds the catalogue anew, in the current language. Only the screens that show it load it. */
  async init() {
    const { createCatalogue } = await import('./catalogue/catalogue')
    this.settings = createCatalogue()
    return this.settings
  }

  getGroup(position: number): SettingsGroup | undefined {
    return this.settings[position]
  }

  getSettings(ignoreInterceptor = false) {
    return this.read('/configs', ignoreInterceptor, { reads: flagsShape })
  }

  getTextConfigs(ignoreInterceptor = false) {
    return this.read('/text_configs', ignoreInterceptor, { reads: textsShape })
  }

  getEmployeeConfigs(ignoreInterceptor = false) {
    return this.read<EmployeeConfigs>('/employee/configs', ignoreInterceptor)
  }

  getSSOConfigs(ignoreInterceptor = false) {
    return this.read<SsoConfigs>('/sso_configs', ignoreInterceptor)
  }

  getLanguagesWithSettings(allowToSwitch = false, ou: number | null = null, ignoreInterceptor = false) {
    const params = { allowToSwitch: String(allowToSwitch), ou: String(ou) }
    return this.read('/languages/with/configs', ignoreInterceptor, { params, reads: settingsShape })
  }

  /** The platform's values that apply to the user, without the user's own choices. */
  getSettingsWithoutUserOverride() {
    return Http.get('/user/configs?override=false', { reads: flagsShape })
  }

  getSettingsUserOverride() {
    return Http.get('/user/configs', { reads: flagsShape })
  }

  getUserTextConfigs() {
    return Http.get('/user/text/configs', { reads: textsShape })
  }

  postUserConfig(setting: ConfigFlag) {
    return Http.post('/user/configs', { config: setting }, write)
  }

  postUserTextConfig(setting: TextConfig) {
    return Http.post('/user/text/configs', { config: setting }, write)
  }

  /**
   * Sends a whole section; without a unit it holds for the whole platform. `changed` names the setting that is new: the
   * others may have changed meanwhile.
   */
  saveSettings(settings: (ConfigFlag | TextConfig)[], ou?: number | null, changed?: string) {
    return Http.post('/admin/configs', { settings, ou: ou ?? undefined, ...beyond({ changed }) }, write)
  }

  getTextConfig(name: string) {
    return Http.get<TextConfig | null>(apiPath`/text/config/${name}`)
  }

  saveTextConfig(config: TextConfig) {
    return Http.post<TextConfig>('/text/configs', { config }, write)
  }

  /** Takes back the points earned since that moment, in Unix seconds. */
  resetPoints(since: number) {
    return Http.delete(apiPath`/reset/points?since=${since}`)
  }

  resetCache() {
    this.cache.removeAll()
  }

  private read<Data>(address: string, ignoreInterceptor: boolean, more: ReadOptions<Data> = {}) {
    return Http.get<Data>(address, { ...more, ignoreInterceptor, cache: this.cache })
  }
}

export const AppSettings = new AppSettingsService()
