import { getCache } from '@/core/cache'
import type { EmployeeConfigs } from '@/core/config/records'
import { Http, type RequestOptions } from '@/core/http'
import type { SettingsGroup } from './catalogue/records'
import type { ConfigFlag, LanguagesWithConfigs, SsoConfigs, TextConfig } from './records'

const options = { tellsFailure: true }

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
  async getSettingsWithoutUserOverride() {
    return (await Http.get<ConfigFlag[]>('/user/configs?override=false', options)).data
  }

  async getSettingsUserOverride() {
    return (await Http.get<ConfigFlag[]>('/user/configs', options)).data
  }

  async getUserTextConfigs() {
    return (await Http.get<TextConfig[]>('/user/text/configs', options)).data
  }

  async postUserConfig(setting: ConfigFlag) {
    return (await Http.post('/user/configs', { config: setting }, options)).data
  }

  async postUserTextConfig(setting: TextConfig) {
    return (await Http.post('/user/text/configs', { config: setting }, options)).data
  }

  /** Without a unit the settings hold for the whole platform. */
  async saveSettings(settings: (ConfigFlag | TextConfig)[], ou?: number | null) {
    return (await Http.post('/admin/configs', { settings, ou: ou ?? undefined }, options)).data
  }

  async getTextConfig(name: string) {
    return (await Http.get<TextConfig | null>(`/text/config/${name}`, options)).data
  }

  async saveTextConfig(config: TextConfig) {
    return (await Http.post<TextConfig>('/text/configs', { config }, options)).data
  }

  /** Takes back the points earned since that moment, in Unix seconds. */
  async resetPoints(since: number) {
    return (await Http.delete(`/reset/points?since=${since}`, options)).data
  }

  resetCache() {
    this.cache.removeAll()
  }

  private async read<Data>(address: string, ignoreInterceptor: boolean, more: RequestOptions = {}) {
    const { data } = await Http.get<Data>(address, { ...options, ...more, ignoreInterceptor, cache: this.cache })
    return data
  }
}

export const AppSettings = new AppSettingsService()
