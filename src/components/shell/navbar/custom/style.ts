import { color } from '@/core/pictures'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { SpringboardConfig, WidgetConfig } from '@/services/widgets/settings/records'

export interface BarStyle {
  /** For the strip of entries, on wide screens. */
  customStyle?: Record<string, string>
  /** Colour variables, for the bar's container. */
  customColors: string
}

/** The look of the whole bar: the first widget carries it, or the record itself is it. */
export function processCustomStyle(record?: WidgetConfig | SpringboardConfig): BarStyle {
  if (!record) return { customColors: '' }
  const config = ('navbar_config' in record && record.navbar_config) || record
  const page = NavbarWidgets.mergeSpringboardWithDefaultConfigs(config as SpringboardConfig)
  const read = <Value>(key: string) => NavbarWidgets.getWidgetStyleValueForKey<Value>(page, key)
  return {
    customStyle: { paddingLeft: `${read('marginLeft')}px`, paddingRight: `${read('marginRight')}px` },
    customColors: processCustomColors(read<Record<string, string>>('customColors')),
  }
}

function processCustomColors(colors: Record<string, string> | null) {
  return Object.entries(colors ?? {})
    .filter(([name, value]) => /^--[\w-]+$/.test(name) && color.read(value))
    .map(([name, value]) => `${name}:${value}`)
    .join(';')
}
