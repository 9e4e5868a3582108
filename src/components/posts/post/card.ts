import { computed, inject, provide, reactive, shallowRef, type ComputedRef, type InjectionKey } from 'vue'
import { isWithin } from '@/core/router/router'
import { ForbiddenWords } from '@/services/posts/forbiddenWords/forbiddenWords'
import { isPostOutdated } from '@/services/posts/dates'
import { createCardContext, rules, type CardContext, type CardState, type RuleName } from '@/services/posts/permissions'
import type { Post } from '@/services/posts/records'
import type { PublicationSlot } from '@/services/slots/records'
import type { Tag } from '@/services/posts/tags/records'
import { Tree } from '@/services/workspaces/tree/tree'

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
  /** The list of the host's own record: the card changes it when the reader tags the post. */
  tagIds?: number[]
  slot?: PublicationSlot | null
  inCarousel?: boolean
  isPostPreview?: boolean
  /** Compact: no counters, actions, comments. */
  hideForSearch?: boolean
  forceUnconfirmedStyle?: boolean
  template?: 'default' | 'stacked' | 'preview'
  /** Drawn before it comes into view. */
  isAhead?: boolean
}

export interface Card {
  props: CardProps
  /** Always the host's current record: read it where it is needed, rather than once at the start. */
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
  /** After the reader has tagged the post. */
  setTags: (tags: Tag[]) => void
  /** Words of the text that a reviewer should know of. */
  forbiddenWords: ComputedRef<string[]>
}

const cardKey: InjectionKey<Card> = Symbol('card')

const onlyOnce = (tags: Tag[]) => tags.filter(({ id }, index) => tags.findIndex((tag) => tag.id === id) === index)

/** What the rules know of a post where it stands, also when it isn't drawn. */
export function createCard(props: CardProps): Card {
  const { post } = props
  const isEssentials = Tree.isView('essentials')
  const isTagFeed = isWithin('auth.posts.tag.**')

  const newTags = shallowRef<Tag[]>([])
  const ownTagIds = reactive<number[]>([])
  const tagIds = computed(() => props.tagIds ?? ownTagIds)
  const shownTags = computed(() => {
    const { tags = [], sharedTags = [] } = props
    if (!tagIds.value.length) return []
    return onlyOnce([...tags, ...sharedTags, ...newTags.value].filter(({ id }) => tagIds.value.includes(id)))
  })

  const isAdminTagFeed = computed(() => isEssentials || (isTagFeed && shownTags.value.some(({ admin }) => admin)))
  /** Folded at first behind a summary or a note; then as the reader wants it. */
  const folded = shallowRef<boolean>()
  const hideAll = computed({
    get: () => folded.value ?? ((isAdminTagFeed.value && Boolean(props.post.resume)) || isPostOutdated(props.post)),
    set: (isFolded) => (folded.value = isFolded),
  })

  const state: Card['state'] = reactive({
    isPostPreview: computed(() => props.isPostPreview ?? false),
    hideForSearch: computed(() => props.hideForSearch ?? false),
    slot: computed(() => props.slot),
    hasTags: computed(() => Boolean(props.tags?.length)),
    shownTags,
    hideAll,
    showComments: true,
    doComment: Boolean(post.comments?.length),
    isAdminTagFeed,
    forceDefaultView: false,
    isReadMore: false,
    focusComment: false,
    showFeedbackStats: false,
    forceShowFeedback: false,
  })
  const context = createCardContext(post, state)
  const may: Card['may'] = (rule) => rules[rule](props.post, context)

  const forbiddenWords = computed(() => {
    const { content } = props.post
    const isScanned = !state.hideAll && !state.hideForSearch && (may('canReviewPost') || may('isScheduledPost'))
    return isScanned ? ForbiddenWords.findMatches(content) : []
  })

  return {
    props,
    get post() {
      return props.post
    },
    state,
    context,
    may,
    shownTags,
    relevantTag: computed(() => shownTags.value.find(({ admin }) => admin) ?? shownTags.value[0]),
    setTags(tags) {
      newTags.value = tags
      tagIds.value.splice(0, Infinity, ...tags.map(({ id }) => id))
    },
    forbiddenWords,
  }
}

/** Made by the drawn card; its parts take it with `useCard`. */
export function provideCard(props: CardProps) {
  const card = createCard(props)
  provide(cardKey, card)
  return card
}

export const useCard = () => inject(cardKey)!
