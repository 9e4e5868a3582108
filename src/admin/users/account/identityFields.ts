/*
 * Describes the form fields that say who an account belongs to, as one titled group. The fields
 * are built anew for the account given, because its id decides on the title, the hint about the
 * address and whether a password is asked for.
 */
import { email, group, password, select, text, type FormField } from '@/components/ui/form/fields'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { describePasswordRules } from '@/admin/users/passwordRules'
import { hasInvisibleCharacter, type AccountForm } from '@/services/people/accounts/accountForm'

/**
 * Gives the key of a message when something is wrong and false otherwise, so that another check
 * can follow with "||".
 */
const isVisible = (value: unknown) => hasInvisibleCharacter(value) && 'UI_INVISIBLE_CHARACTER'
/**
 * A function, so that the names are translated when they are asked for and not when the module
 * loads.
 */
export const getReports = () =>
  [
    { value: -1, name: 'DISABLE' },
    { value: 1, name: 'EVERYDAY' },
    { value: 7, name: 'EVERYWEEK' },
  ].map(({ value, name }) => ({ value, name: t(`ADMIN_USERS_DIALOG_ACTIVITY_REPORT_${name}`) }))

/**
 * Kept apart because getFields replaces its check, and still has to call the original one.
 */
const address = email<AccountForm>('email', 'ADMIN_USERS_DIALOG_EMAIL_LABEL', { required: true })

/** Who the account belongs to. */
const getFields = ({ id }: AccountForm): FormField<AccountForm>[] => [
  text('first_name', 'ADMIN_USERS_DIALOG_FIRSTNAME_LABEL', { required: true, isHalf: true, check: isVisible }),
  text('last_name', 'ADMIN_USERS_DIALOG_NAME_LABEL', { required: true, isHalf: true, check: isVisible }),
  {
    ...address,
    // Invisible characters are reported first; only without them does the field's own check of the
    // address have its say.
    check: (value, account) => isVisible(value) || address.check?.(value, account),
    hint: id ? 'UI_CONVERSATIONS_STAY_WITH_ACCOUNT' : undefined,
  },
  text('job', 'ADMIN_USERS_DIALOG_JOB_LABEL', { isHalf: true }),
  text('city', 'ADMIN_USERS_DIALOG_CITY_LABEL', { isHalf: true }),
  text('company', 'ADMIN_USERS_DIALOG_COMPANY_LABEL', { isHalf: true }),
  text('mobile_phone_number', 'ADMIN_USERS_DIALOG_MOBILE_LABEL', {
    isHalf: true,
    // Reads the setting when the field is about to be shown, not when the fields are built.
    isShown: () => !Config.hide_phone_number,
  }),
  password('password', 'ADMIN_USERS_PASSWORD_LABEL', {
    required: true,
    hint: describePasswordRules(),
    // Only a new account, which has no id yet, gets its password here.
    isShown: () => !id,
  }),
  select('activity_report_interval', 'ADMIN_USERS_DIALOG_RAPPORT_LABEL', getReports),
]

/**
 * An account with id 5 adds " (ID: 5)" to the title, a new one adds nothing.
 */
export const getIdentityFields = (account: AccountForm) => [
  group(t('ADMIN_USERS_DIALOG_GENERAL_TITLE_LABEL') + (account.id ? ` (ID: ${account.id})` : ''), getFields(account)),
]
