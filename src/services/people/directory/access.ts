import { User } from '@/core/user/user'

/** The one directory that the platform's switches give to the person; none for some. */
export function getDirectoryState() {
  const isStaff = User.isInternal()
  if (User.hasRole('ROLE_HIDE_LIST_USERS')) return null
  if (User.hasRole('HAS_EMPLOYEE_DIRECTORY_V2')) return isStaff ? 'auth.phonebookv2' : null
  return isStaff && User.hasRole('HAS_EMPLOYEE_DIRECTORY') ? 'auth.phonebook' : 'auth.directory.list'
}
