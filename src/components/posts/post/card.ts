import { computed, inject, provide, reactive, type ComputedRef, type InjectionKey } from 'vue'
import { createCardContext, rules, type CardContext, type CardState, type RuleName } from '@/services/posts/permissions'
import type { Post } from '@/services/posts/records'
import type { PublicationSlot } from '@/services/slots/records'
import type { Tag } from '@/services/tags/records'
import { Tree } from '@/services/tree/tree'

/** What a host hands to a card. The card changes the post in place, so the host's list follows. */
export interface CardProps {
  post: Post
  /** Id of the viewer's like. */
  alreadyLiked?: number | null
  download?: number
  consultations?: number
  /** The viewer's own and shared tags; `tagIds` are the post's. */
  tags?: Tag[]
  sharedTags?: Tag[]
  tagIds?: number[]
  slot?: PublicationSlot | null
  inCarousel?: boolean
  isPostPreview?: boolean
  /** Compact: no counters, actions, comments. */
  hideForSearch?: boolean
  forceUnconfirmedStyle?: boolean
  template?: 'default' | 'stacked' | 'preview'
}

export interface Card {
  props: CardProps
  post: Post
  /** What the reader has opened, folded or begun on this card. */
  state: CardState & {
    /** A stacked card that was opened shows the default layout. */
    forceDefaultView: boolean
    /** The comment editor takes the focus. */
    focusComment: boolean
  }
  context: CardContext
  /** Asks a rule by its name: `card.may('canComment')`. */
  may: (rule: RuleName) => boolean
  /** The post's tags among those that the viewer may see. */
  shownTags: ComputedRef<Tag[]>
}

const cardKey: InjectionKey<Card> = Symbol('card')

const onlyOnce = (tags: Tag[]) => tags.filter(({ id }, index) => tags.findIndex((tag) => tag.id === id) === index)

/** Made by the card; its parts take it with `useCard`. */
export function provideCard(props: CardProps): Card {
  const { post } = props
  const shownTags = computed(() => {
    const { tags = [], sharedTags = [], tagIds = [] } = props
    return onlyOnce([...tags, ...sharedTags]).filter(({ id }) => tagIds.includes(id))
  })
  const state: Card['state'] = reactive({
    isPostPreview: computed(() => props.isPostPreview ?? false),
    hideForSearch: computed(() => props.hideForSearch ?? false),
    slot: computed(() => props.slot),
    hasTags: computed(() => Boolean(props.tags?.length)),
    shownTags,
    hideAll: false,
    showComments: true,
    doComment: Boolean(post.comments?.length),
    isAdminTagFeed: Tree.isView('essentials'),
    forceDefaultView: false,
    focusComment: false,
  })
  const context = createCardContext(post, state)
  const card: Card = { props, post, state, context, shownTags, may: (rule) => rules[rule](post, context) }
  provide(cardKey, card)
  return card
}

export const useCard = () => inject(cardKey)!
