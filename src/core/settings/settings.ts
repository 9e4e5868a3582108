import { beyond } from '@/core/sending/beyond'
import { getCache } from '@/core/cache'
import type { EmployeeConfigs } from '@/core/config/records'
import { apiPath, Http, type ReadOptions, type RequestOptions } from '@/core/http'
import { flagsShape, settingsShape, textsShape, type ConfigFlag, type SsoConfigs, type TextConfig } from './records'

/** People turn settings back and forth. */
const write = { changes: ['settings', 'user'], doubles: false } satisfies RequestOptions

/**
 * The platform's settings and each user's own choices among them. Those that are no switch or text of the catalogue:
 * `admin/settings/blocks`.
 */
class AppSettingsService {
  private cache = getCache('settings')

  getSettings() {
    return this.read('/configs', { reads: flagsShape })
  }

  getTextConfigs() {
    return this.read('/text_configs', { reads: textsShape })
  }

  getEmployeeConfigs() {
    return this.read<EmployeeConfigs>('/employee/configs')
  }

  getSSOConfigs() {
    return this.read<SsoConfigs>('/sso_configs')
  }

  getLanguagesWithSettings(allowToSwitch = false, ou: number | null = null, ignoreInterceptor = false) {
    const params = { allowToSwitch: String(allowToSwitch), ou: String(ou) }
    return this.read('/languages/with/configs', { params, reads: settingsShape, ignoreInterceptor })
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

  private read<Data>(address: string, more: ReadOptions<Data> = {}) {
    return Http.get<Data>(address, { ignoreInterceptor: true, cache: this.cache, ...more })
  }
}

export const AppSettings = new AppSettingsService()
