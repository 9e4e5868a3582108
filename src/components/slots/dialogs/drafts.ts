import type { ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'

/** Where the drafts of the dialogs are kept: what somebody types there outlives a closed dialog and a reload. */
export const placeOf = (record: { id?: number } | null, kind: string) => `${kind}/${record?.id ?? ''}`

/** What the server has against it, such as that somebody else was faster. */
export const getReason = ({ data }: ErrorBody) => (typeof data === 'object' && data?.message ? t(data.message) : null)
