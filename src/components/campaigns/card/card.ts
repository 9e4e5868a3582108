/*
 * Shares one card's state with the components below it. The campaign and the preview flag are read
 * from the props; the two comment flags are the card's own and can be changed by those parts.
 */
import { inject, nextTick, provide, reactive, type InjectionKey } from 'vue'
import type { Campaign } from '@/services/campaigns/records'

interface Card {
  readonly campaign: Campaign
  readonly isPreview: boolean
  /** The reader wants to write. */
  doComment: boolean
  /** The editor takes the cursor. */
  focusComment: boolean
}

const key: InjectionKey<Card> = Symbol('campaign')

export const provideCampaign = (props: { campaignItem: Campaign; preview?: boolean }) =>
  provide(
    key,
    reactive({
      // A getter, so that a campaign replaced in the props is seen here too.
      get campaign() {
        return props.campaignItem
      },
      get isPreview() {
        return Boolean(props.preview)
      },
      doComment: Boolean(props.campaignItem.comments?.length),
      focusComment: false,
    }),
  )

/** The card that this is a part of. */
export const useCampaign = () => inject(key)!

export async function startComment(card: Card) {
  Object.assign(card, { doComment: true, focusComment: true })
  await nextTick()
  // Back to false after the tick, so that the next call is a change again and watchers notice it.
  card.focusComment = false
}
