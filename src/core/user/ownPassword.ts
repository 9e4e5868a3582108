import { Config } from '@/core/config/config'
import { User } from './user'

/** People of the barred e-mail domains recover their password elsewhere. */
export function isDomainAllowed(email?: string) {
  const barred = [Config.domain_not_allow_to_use_forgot_password ?? []].flat()
  const domain = email?.split('@')[1]?.toLowerCase()
  return !domain || !barred.some((each) => each.toLowerCase() === domain)
}

export const isAllowToUseResetPassword = () => isDomainAllowed(User.getUserObject()?.email)
