/*
 * Runs the import of a staff list from the first question to the closing message. importList first
 * makes sure that mailing new people is accepted, then leaves the choice of the file, the trial
 * and the real import to importFile, and words what the server has counted.
 */
import { importFile } from '@/components/files/fileImport/fileImport'
import { isConfirmed, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { ImportEmployees } from '@/services/people/employees/importEmployees'
import { User } from '@/core/user/user'
import type { EmployeeImportConfig } from '@/services/people/employees/records'

/** New people get an e-mail from the platform, so the import is confirmed first. */
const mayMailPeople = () =>
  !User.hasRole('WELCOMING_MAIL_FOR_IMPORTED_USERS') ||
  isConfirmed({
    title: t('IMPORT_EMPLOYEES_TITLE'),
    text: t('IMPORT_EMPLOYEES_TEXT'),
    button: warning('SEARCH_CONFIRM'),
    cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
  })

/** Imports a staff list in the format of its configuration, or in the platform's own format without one. */
export async function importList({ id }: Partial<EmployeeImportConfig> = {}, onlyCreate = false) {
  // Comes before the file is chosen, so whoever declines hasn't picked one for nothing and nothing
  // is sent.
  if (!(await mayMailPeople())) return
  await importFile({
    question: 'UI_START_IMPORT',
    // The same request serves the trial and the import itself; dryRun tells them apart. An
    // undefined id means that no configuration applies.
    send: (file, dryRun) => ImportEmployees.importEmployee(file, dryRun, id, onlyCreate),
    title: 'ADMIN_USERS_IMPORT_COUNT_TITLE',
    describe: ({ enabledEmployees = 0, disabledEmployees = 0 }) => [
      t('ADMIN_USERS_IMPORT_ENABLE_EMPLOYEES_COUNT', { count: enabledEmployees }),
      t('ADMIN_USERS_IMPORT_DISABLE_EMPLOYEES_COUNT', { count: disabledEmployees }),
      t('UI_ACCESS_TO_OLDER'),
    ],
    running: 'ADMIN_USERS_IMPORT_IN_PROGRESS',
    // Only a missing count gives the short message: 0 active people still get the line with both
    // numbers, and 12 active without a disabled count reads as 12 and 0.
    done: ({ enabledEmployees: active, disabledEmployees: disabled = 0 }) =>
      active === undefined
        ? 'ADMIN_USERS_IMPORT_DONE'
        : `${t('ADMIN_USERS_IMPORT_DONE')}<br>${t('UI_EMPLOYEES_ACTIVE_AND_DISABLED', { active, disabled })}`,
    duration: 3500,
  })
}
