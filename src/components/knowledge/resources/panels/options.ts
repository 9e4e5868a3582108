import type { ErrorBody } from '@/core/http'
import { isFinal } from '@/core/refusals'

/** A refusal is mostly about the folder around the record, which another person may have deleted: it shows to be changed. */
export function showOptions(panel: { lightVersion: boolean }, failure: ErrorBody): never {
  if (isFinal(failure)) panel.lightVersion = false
  throw failure
}
