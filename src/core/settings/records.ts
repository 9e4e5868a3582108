import type { EmployeeConfigs, PlatformConfig } from '@/core/config/records'

/** A platform switch; on when its value is truthy, and then a role of that name. */
export interface ConfigFlag {
  name: string
  value: number | boolean
}

/** A platform text setting; its value is JSON text as a rule. */
export interface TextConfig {
  name: string
  value: unknown
}

export interface PlatformLanguage {
  code: string
  name: string
  enabled?: boolean
}

export type SsoConfigs = Partial<PlatformConfig>

export interface PlatformSettings {
  configs: ConfigFlag[]
  configsText?: TextConfig[]
  configsEmployee?: EmployeeConfigs
  configsSSO?: SsoConfigs
}

export interface LanguagesWithConfigs extends PlatformSettings {
  enabled_languages: PlatformLanguage[]
  live_running?: unknown
  app_urls?: Partial<Record<string, string>>
}
