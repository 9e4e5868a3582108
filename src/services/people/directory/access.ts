import { User } from '@/core/user/user'

/** The state of the directory that the person may use, if any. The platform's switches decide which one. */
export function getDirectoryState() {
  const isStaff = User.isInternal()
  if (User.hasRole('ROLE_HIDE_LIST_USERS')) return null
  if (User.hasRole('HAS_EMPLOYEE_DIRECTORY_V2')) return isStaff ? 'auth.phonebookv2' : null
  return isStaff && User.hasRole('HAS_EMPLOYEE_DIRECTORY') ? 'auth.phonebook' : 'auth.directory.list'
}
