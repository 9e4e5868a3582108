/** Who may enter a screen of the back office, on top of being an administrator. */
export const onlySuperAdmins = { roles: ['ROLE_SUPER_ADMIN'], otherwise: 'auth.admin.users' }
export const onlyWith = (...roles: string[]) => ({ roles, otherwise: 'auth.admin.users' })
