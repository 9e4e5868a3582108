import { shallowReactive } from 'vue'
import { holdTyping, releaseTyping } from '@/core/modal/typingAhead'
import { areOthersMissing, loadOtherAreas } from '@/core/otherAreas'
import type { Params } from '@/core/router/router'
import { tellMissing } from '@/core/page/release'

interface WorkspaceOption {
  value: number
  category?: { id: number }
}

export interface ComposerPreset {
  workspace?: WorkspaceOption
  /** Takes up what was written there, without a question. */
  resumes?: boolean
  category?: { value: number }
  /** The post to change, or to review and publish. */
  post?: object
  isReview?: boolean
  /** The post to copy. */
  fromPost?: object
  /** A booked slot for the new post. */
  slot?: object
}

/** Actions that the bars, the menus and live notifications start in other features, without importing them. */
export interface Actions {
  openSearch(): void
  openTree(): void
  openMissions(): void
  /** Opens the person's own work on a mission; with a store, the work that they review. */
  openRealization(missionId: number, levelId?: number): void
  openComposer(preset?: ComposerPreset): void
  /** Called when the pointer comes near a button that opens the composer, to load its code ahead. */
  prepareComposer(): void
  /** Lets the user choose where to write. */
  chooseWorkspace(workspaces: WorkspaceOption[]): void
  setSpringboardOptions(options: SpringboardOptions): void
  showSpringboard(options: SpringboardOptions): void
  toggleSpringboard(options: SpringboardOptions): void
  previewPost(post: { id: number; overrideTitle?: string }): void
  /** Shows a video or sound in a pop-up; answers false for an address that it can't play. */
  playMedia(media: { url: string; title?: string }): boolean
  /** Settles once the badge has been seen. */
  showAchievement(notification: object): Promise<void>
  /** Opens a survey that is asked live, for a participant or for its presenter. */
  joinLive(campaign: { id: number }): void
  presentLive(campaign: { id: number }): void
  /** The points that somebody has just earned. */
  showReward(reward: { points: number; workspace?: object }): void
  /** Lets the user choose documents of the shared library; rejects when they change their mind. */
  selectSharedDocuments(choice: { multiple: boolean; onlyImages?: boolean }): Promise<object[]>
  changePassword(): void
  /** Prepares the page of bookings before somebody enters it from the menu. */
  resetSlotsView(params?: Params): void
}

export interface SpringboardOptions {
  displayMode: 'popup' | 'fixed'
  hideHeader: boolean
  openDirection: string
}

/** What is typed after the press is meant for these dialogs, however long they take to come. */
const opened: Partial<Record<keyof Actions, string>> = { openSearch: 'search-box', openComposer: 'composer' }

const registered = shallowReactive<Partial<Actions>>({})

/** Called by a feature as it loads; from then on the buttons that need the action show. */
export const registerActions = (actions: Partial<Actions>) => Object.assign(registered, actions)

/** Until all areas are loaded, every action counts as available, so that no button appears late. */
export const hasAction = (name: keyof Actions) => name in registered || areOthersMissing()

type Action<Name extends keyof Actions> = (...values: Parameters<Actions[Name]>) => ReturnType<Actions[Name]>

async function runOnceThere<Answer>(run: () => Answer) {
  const isThere = await loadOtherAreas().catch(() => null)
  if (isThere) return run()
  releaseTyping()
  tellMissing()
}

/** Does nothing when no feature offers the action. If its area is still loading, the action runs afterwards. */
export function runAction<Name extends keyof Actions>(name: Name, ...values: Parameters<Actions[Name]>) {
  const run = () => (registered[name] as Action<Name> | undefined)?.(...values)
  if (opened[name] && hasAction(name)) holdTyping(opened[name])
  return name in registered || !areOthersMissing() ? run() : runOnceThere(run)
}
