import { computed, inject, provide, reactive, shallowRef, type ComputedRef, type InjectionKey } from 'vue'
import { isWithin } from '@/core/router/router'
import { isPostOutdated } from '@/services/posts/dates'
import { createCardContext, rules, type CardContext, type CardState, type RuleName } from '@/services/posts/permissions'
import type { Post } from '@/services/posts/records'
import type { PublicationSlot } from '@/services/slots/records'
import type { Tag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'
import { fillLists } from '@/services/posts/posts'
import { Tree } from '@/services/workspaces/tree/tree'

/** The post, as `Posts` gives it, and how it is to show. The card changes it in place, so whoever shows it follows. */
export interface CardProps {
  post: Post
  slot?: PublicationSlot | null
  inCarousel?: boolean
  isPostPreview?: boolean
  /** Compact: no counters, actions, comments. */
  hideForSearch?: boolean
  forceUnconfirmedStyle?: boolean
  template?: 'default' | 'stacked' | 'preview'
  /** A preview that begins with the reader's last word, after which the post takes this status. */
  lastStatusId?: number | null
  /** Drawn before it comes into view. */
  isAhead?: boolean
}

export interface Card {
  props: CardProps
  /** Always the current one: read it where it is needed, rather than once at the start. */
  readonly post: Post
  /** What the reader has opened, folded or begun on this card. */
  state: CardState & {
    /** A stacked card that was opened shows the default layout. */
    forceDefaultView: boolean
    /** A long text shows whole. */
    isReadMore: boolean
    /** The comment editor takes the focus. */
    focusComment: boolean
    /** Readers' answers stand in place of the reader's own. */
    showFeedbackStats: boolean
    /** The reader looks at their answers again. */
    forceShowFeedback: boolean
  }
  context: CardContext
  /** Asks a rule by its name: `card.may('canComment')`. */
  may: (rule: RuleName) => boolean
  /** The post's tags among those that the viewer may see. */
  shownTags: ComputedRef<Tag[]>
  /** The one that gives the card its colour. */
  relevantTag: ComputedRef<Tag | undefined>
}

const cardKey: InjectionKey<Card> = Symbol('card')

/** What the rules know of a post where it stands, also when it isn't drawn. */
export function createCard(props: CardProps): Card {
  // Other hosts than lists may hold a post of which the server has sent less.
  const post = computed(() => fillLists(props.post))
  const isEssentials = Tree.isView('essentials')
  const isTagFeed = isWithin('auth.posts.tag.**')

  const shownTags = computed(() => Tags.getTagsOf(post.value))

  const isAdminTagFeed = computed(() => isEssentials || (isTagFeed && shownTags.value.some(({ admin }) => admin)))
  /** Undefined until the reader folds or unfolds the post. Until then, one with a summary or a note is folded. */
  const folded = shallowRef<boolean>()
  const hideAll = computed({
    get: () => folded.value ?? ((isAdminTagFeed.value && Boolean(post.value.resume)) || isPostOutdated(post.value)),
    set: (isFolded) => (folded.value = isFolded),
  })

  const state: Card['state'] = reactive({
    isPostPreview: computed(() => props.isPostPreview ?? false),
    hideForSearch: computed(() => props.hideForSearch ?? false),
    slot: computed(() => props.slot),
    hasTags: computed(() => !Tags.isLoaded || Tags.known.length > 0),
    shownTags,
    hideAll,
    showComments: true,
    doComment: post.value.comments.length > 0,
    isAdminTagFeed,
    forceDefaultView: false,
    isReadMore: false,
    focusComment: false,
    showFeedbackStats: false,
    forceShowFeedback: false,
  })
  const context = createCardContext(post.value, state)
  const may: Card['may'] = (rule) => rules[rule](post.value, context)

  return {
    props,
    get post() {
      return post.value
    },
    state,
    context,
    may,
    shownTags,
    relevantTag: computed(() => shownTags.value.find(({ admin }) => admin) ?? shownTags.value[0]),
  }
}

/** Made by the drawn card; its parts take it with `useCard`. */
export function provideCard(props: CardProps) {
  const card = createCard(props)
  provide(cardKey, card)
  return card
}

export const useCard = () => inject(cardKey)!
