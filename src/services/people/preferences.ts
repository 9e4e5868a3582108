import type { SettingEntry, SettingsGroup } from '@/core/settings/catalogue/records'
import type { ConfigFlag, TextConfig } from '@/core/settings/records'

/** A value of the platform. If it isn't a switch, it has a type. */
export type PlatformValue = ConfigFlag & { type?: string }

interface Stored {
  /** What the platform has set, without the person's own choices. */
  platform: PlatformValue[]
  own: ConfigFlag[]
  ownTexts: TextConfig[]
}

const find = <Entry extends { name: string }>(list: Entry[], name: string) => list.find((entry) => entry.name === name)

/** The settings that the person can change, with their current values. */
export const getOffered = (catalogue: SettingsGroup[], { platform, own, ownTexts }: Stored): SettingEntry[] =>
  catalogue
    .flatMap(({ settings }) => settings)
    .flatMap((entry) => {
      const { value: given } = find(platform, entry.name) ?? {}
      if (!entry.manageableOnly && !(entry.manageable && given)) return []
      const usual = entry.manageableOnly ? entry.value : given
      const chosen = find(ownTexts, entry.name) ?? find(own, entry.name)
      return { ...entry, value: chosen ? chosen.value : usual }
    })

const named: [title: string, names: string[]][] = [
  ['NOTIFICATIONS', ['HAS_ALLOW_NOTIFICATIONS', 'HAS_DO_NOT_DISTURB', 'HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE']],
  ['WHEN_POSTING', ['HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS_ON_MY_POSTS', 'HAS_ALLOW_NOTIFICATIONS_ON_LIKES_ON_MY_POSTS']],
  ['WHEN_COMMENTING_OR_LIKING', ['HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS', 'HAS_ALLOW_NOTIFICATIONS_ON_LIKES']],
  ['ACTIVITY_REPORT', ['ACTIVITY_REPORT_BY_NOTIFICATION_PERIOD', 'ACTIVITY_REPORT_BY_EMAIL_PERIOD']],
]
const typed = ['integer', 'select', 'long_text']

/** Groups the settings by subject. Those that belong to no section come last. */
export function getSections(offered: SettingEntry[], platform: PlatformValue[]) {
  const isMet = ({ needed }: SettingEntry) =>
    !needed || platform.some(({ name, type = '', value }) => name === needed && !typed.includes(type) && Boolean(value))
  const all = named.flatMap(([, names]) => names)
  return [
    ...named.map(([title, names]) => ({
      title: `PROFILE_PREFERENCES_SECTION_${title}`,
      settings: offered.filter((entry) => names.includes(entry.name) && isMet(entry)),
    })),
    {
      title: 'PROFILE_PREFERENCES_SECTION_OTHERS',
      settings: offered.filter(({ name }) => !all.includes(name)),
    },
  ]
}

/** Some settings are only shown while another one is on. */
export const isShown = ({ conditionalDisplay }: SettingEntry, offered: SettingEntry[]) =>
  !conditionalDisplay || Boolean(find(offered, conditionalDisplay)?.value)
