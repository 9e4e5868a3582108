import type { ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'

/** What the server has against it, such as that somebody else was faster. */
export const getReason = ({ data }: ErrorBody) => (typeof data === 'object' && data?.message ? t(data.message) : null)
