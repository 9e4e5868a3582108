import { reactive } from 'vue'
import { Http } from '@/core/http'
import { AppSettings } from '@/core/settings/settings'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'

export interface AmbassadorDetail {
  criterion: string
  value: number
}

/** Somebody who could be the ambassador of the month, with the figures behind it. */
export interface SuggestedAmbassador {
  user: UserRef
  score: number
  details?: AmbassadorDetail[]
  /** The one put forward. */
  selected_criterion?: string
}

const setting = 'AMBASSADOR_OF_THE_MONTH'

/** A setting that is empty, or that nobody can read, stands for nobody. */
function read(value: unknown): SuggestedAmbassador | null {
  try {
    const promoted = typeof value === 'string' ? JSON.parse(value) : value
    return promoted?.user ? promoted : null
  } catch {
    return null
  }
}

class AmbassadorsService {
  getSuggestions() {
    return Http.get<SuggestedAmbassador[]>('/suggested/ambassadors')
  }

  async getPromoted() {
    return read((await AppSettings.getTextConfig(setting))?.value)
  }

  async promote(suggestion: SuggestedAmbassador) {
    return read((await AppSettings.saveTextConfig({ name: setting, value: JSON.stringify(suggestion) })).value)
  }

  describe({ criterion, value }: AmbassadorDetail) {
    return t(`AMBASSADOR_${criterion.toUpperCase()}_DESCRIPTION`, { value })
  }
}

export const Ambassadors = reactive(new AmbassadorsService())
