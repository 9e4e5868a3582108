import { list, listIfSent, number, person, shape } from '@/core/answerShapes'
import { reactive } from 'vue'
import { Http } from '@/core/http'
import { AppSettings } from '@/core/settings/settings'
import { tIfKnown } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'

interface AmbassadorDetail {
  criterion: string
  value: number
}

/** A candidate for ambassador of the month, with the figures that speak for them. */
export interface SuggestedAmbassador {
  user: UserRef
  score: number
  details?: AmbassadorDetail[]
  /** The figure to highlight. */
  selected_criterion?: string
}

const suggestedAmbassadorShape = shape<SuggestedAmbassador>({
  user: person,
  score: number,
  details: listIfSent(shape({ value: number })),
})

const setting = 'AMBASSADOR_OF_THE_MONTH'

/** An empty or unreadable setting means that there is no ambassador. */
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
    return Http.get('/suggested/ambassadors', { reads: list(suggestedAmbassadorShape) })
  }

  async getPromoted() {
    return read((await AppSettings.getTextConfig(setting))?.value)
  }

  async promote(suggestion: SuggestedAmbassador) {
    const answer = await AppSettings.saveTextConfig({ name: setting, value: JSON.stringify(suggestion) })
    return read(answer?.value) ?? suggestion // some servers answer nothing
  }

  describe({ criterion, value }: AmbassadorDetail) {
    return tIfKnown(`AMBASSADOR_${criterion.toUpperCase()}_DESCRIPTION`, { value })
  }
}

export const Ambassadors = reactive(new AmbassadorsService())
