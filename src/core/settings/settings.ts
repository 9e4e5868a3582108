import { getCache } from '@/core/cache'
import type { EmployeeConfigs } from '@/core/config/records'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import type { SettingsGroup } from './catalogue/records'
import type { ConfigFlag, LanguagesWithConfigs, SsoConfigs, TextConfig } from './records'

const write = { changes: ['settings', 'user'] } satisfies RequestOptions

/** The platform's settings and each user's own choices among them. */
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
    return this.read<ConfigFlag[]>('/configs', ignoreInterceptor)
  }

  getTextConfigs(ignoreInterceptor = false) {
    return this.read<TextConfig[]>('/text_configs', ignoreInterceptor)
  }

  getEmployeeConfigs(ignoreInterceptor = false) {
    return this.read<EmployeeConfigs>('/employee/configs', ignoreInterceptor)
  }

  getSSOConfigs(ignoreInterceptor = false) {
    return this.read<SsoConfigs>('/sso_configs', ignoreInterceptor)
  }

  getLanguagesWithSettings(allowToSwitch = false, ou: number | null = null, ignoreInterceptor = false) {
    const params = { allowToSwitch: String(allowToSwitch), ou: String(ou) }
    return this.read<LanguagesWithConfigs>('/languages/with/configs', ignoreInterceptor, { params })
  }

  /** The platform's values that apply to the user, without the user's own choices. */
  getSettingsWithoutUserOverride() {
    return Http.get<ConfigFlag[]>('/user/configs?override=false')
  }

  getSettingsUserOverride() {
    return Http.get<ConfigFlag[]>('/user/configs')
  }

  getUserTextConfigs() {
    return Http.get<TextConfig[]>('/user/text/configs')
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
    return Http.post('/admin/configs', { settings, ou: ou ?? undefined, changed }, write)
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

  private async read<Data>(address: string, ignoreInterceptor: boolean, more: RequestOptions = {}) {
    const data = await Http.get<Data>(address, { ...more, ignoreInterceptor, cache: this.cache })
    return data
  }
}

export const AppSettings = new AppSettingsService()
