import { flag, list, shape, text, type Shape } from '@/core/answerShapes'
import type { EmployeeConfigs, PlatformConfig } from '@/core/config/records'

/** A platform switch; on when its value is truthy, and then a role of that name. */
export interface ConfigFlag {
  name: string
  value: number | boolean
}

/** Some switches are numbers. */
const value: Shape<number | boolean> = { read: (sent) => flag.read(sent) ?? (sent as number) }
export const flagsShape = list(shape<ConfigFlag>({ name: text, value }))

/** A platform text setting; its value is JSON text as a rule. */
export interface TextConfig {
  name: string
  value: unknown
}

export const textsShape = list(shape<TextConfig>({ name: text }))

export interface PlatformLanguage {
  code: string
  name: string
  enabled?: boolean
}

export const languagesShape = list(shape<PlatformLanguage>({ code: text, enabled: flag }))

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

export const settingsShape = shape<LanguagesWithConfigs>({
  configs: flagsShape,
  configsText: textsShape,
  enabled_languages: languagesShape,
  live_running: value,
})
