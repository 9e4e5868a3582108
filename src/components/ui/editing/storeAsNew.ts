import { isConfirmed } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { isGone } from '@/core/refusals'
import { t } from '@/core/translations/translate'

/**
 * Somebody has deleted a record while this person was changing it: what they wrote can become a new one. `lost` is the key
 * of a text that says what doesn't come back with it.
 */
export const isNewWanted = (lost?: string) =>
  isConfirmed({
    title: t('REFUSED_GONE'),
    text: [t('UI_STORE_AS_NEW'), lost && t(lost)].filter(Boolean).join(' '),
    button: { label: t('PROFILE_SAVE'), classes: ['bold'] },
  })

/** The record without its id, and without those of its parts: they would still belong to the deleted one. */
export function toNew<Model extends { id?: unknown }>(record: Model, parts: (keyof Model)[] = []): Model {
  const renewed = parts.map((name) => {
    const entries = record[name] as { id?: unknown }[] | null | undefined
    return [name, entries?.map((entry) => ({ ...entry, id: undefined }))]
  })
  return { ...record, ...Object.fromEntries(renewed), id: undefined }
}

/** Saves a record, or adds it anew if it is gone and the person wants that. Nothing when they don't. */
export async function saveOrAdd<Model extends { id?: unknown }, Saved>(
  record: Model,
  save: (record: Model) => Promise<Saved>,
  parts: (keyof Model)[] = [],
  lost?: string,
) {
  const wasThere = (failure: ErrorBody) => Boolean(record.id) && isGone(failure)
  try {
    return { record, answer: await quietly(save(record), wasThere) }
  } catch (failure) {
    if (!wasThere(failure as ErrorBody)) throw failure
    if (!(await isNewWanted(lost))) return null
    const fresh = toNew(record, parts)
    return { record: fresh, answer: await save(fresh) }
  }
}
