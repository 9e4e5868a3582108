import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { User } from './user'

interface PasswordRule {
  description: string
  /** Whether the rule applies. */
  enabled: boolean
  /** Whether the password must meet it. */
  mandatory: boolean
  test: (password: string) => boolean
}

interface PasswordHint {
  description: string
  mandatory: boolean
  matched: boolean
}

const managedByAdministrators = 'MANAGE_PASSWORD_RULES_FROM_ADMIN'

/** Rules that count characters of one kind. The administrators set how many are needed. */
const countedCharacters = [
  { name: 'PASSWORD_AT_LEAST_AN_UPPERCASE', setting: 'password_uppercase_min_length', characters: /[A-Z]/g },
  { name: 'PASSWORD_AT_LEAST_A_LOWERCASE', setting: 'password_lowercase_min_length', characters: /[a-z]/g },
  { name: 'PASSWORD_AT_LEAST_A_DIGIT', setting: 'password_digit_min_length', characters: /[0-9]/g },
  {
    name: 'PASSWORD_AT_LEAST_A_SPECIAL_CHAR',
    setting: 'password_special_char_min_length',
    characters: /[!@#$%^&*()_+\-=[\]{};':"\\|,.<>/?]/g,
  },
]

/** The number that the administrators have set, or the usual one if the field is empty. */
function readCount(setting: string, usual: number) {
  const count = parseInt(String(Config[setting]))
  return Number.isNaN(count) ? usual : count
}

/** Checks new passwords and lists what they lack. */
class PasswordService {
  private typed = ''

  /** With `updateHints`, the hints are updated for this password. */
  isValid(password?: string | null, updateHints = true) {
    if (updateHints) this.processHints(password ?? '')
    if (!password) return false
    const passes = ({ test }: PasswordRule) => test(password)
    const mandatory = this.getMandatoryRules()
    if (!mandatory.every(passes)) return false
    if (User.hasRole(managedByAdministrators)) return true
    const missing = this.getMinimumPasswordLevel() - mandatory.length
    return this.getOptionnalRules().filter(passes).length >= missing
  }

  processHints(password = '') {
    this.typed = password
  }

  getHints(): PasswordHint[] {
    const isManaged = User.hasRole(managedByAdministrators)
    return (isManaged ? this.getMandatoryRules() : this.getEnabledRules()).map(({ description, mandatory, test }) => ({
      description: mandatory && !isManaged ? `${description} (${t('UI_REQUIRED')})` : description,
      mandatory,
      matched: test(this.typed),
    }))
  }

  getMinimumPasswordLevel() {
    return Config.minimum_password_level ?? this.getMandatoryRules().length
  }

  getMinimumPasswordCharacters() {
    return Config.minimum_password_characters ?? 6
  }

  getEnabledRules() {
    return this.configureRules().filter(({ enabled }) => enabled)
  }

  getMandatoryRules() {
    return this.getEnabledRules().filter(({ mandatory }) => mandatory)
  }

  getOptionnalRules() {
    return this.getEnabledRules().filter(({ mandatory }) => !mandatory)
  }

  /** The switches of single rules count only while the administrators' rules apply. */
  hasRole(name: string) {
    return User.hasRole([managedByAdministrators, name])
  }

  /** The rules in the order of their hints, for the current settings and language. */
  configureRules(): PasswordRule[] {
    const usualLength = this.getMinimumPasswordCharacters()
    const length = User.hasRole(managedByAdministrators) ? readCount('password_min_length', usualLength) : usualLength
    const counted = countedCharacters.map(({ name, setting, characters }) => {
      const mandatory = this.hasRole(name)
      const total = mandatory ? readCount(setting, 1) : 1
      const test = (password: string) => (password.match(characters)?.length ?? 0) >= total
      return { description: t(name, { total }), enabled: true, mandatory, test }
    })
    const withoutRuns = this.hasRole('PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR')
    return [
      {
        description: t('PASSWORD_MIN_LENGTH', { total: length }),
        enabled: true,
        mandatory: true,
        test: (password) => password.length >= length,
      },
      ...counted,
      {
        description: t('PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR'),
        enabled: withoutRuns,
        mandatory: withoutRuns,
        test: (password) => !/([a-z0-9])\1\1/i.test(password),
      },
    ]
  }
}

export const Password = reactive(new PasswordService()) as PasswordService
