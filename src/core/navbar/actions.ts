import { shallowReactive } from 'vue'
import { releaseTyping } from '@/core/modal/typingAhead'
import { areOthersMissing, loadOtherAreas } from '@/core/otherAreas'
import type { Params } from '@/core/router/router'
import { tellMissing } from '@/core/start/release'

export interface WorkspaceOption {
  value: number
  category?: { id: number }
}

export interface ComposerPreset {
  workspace?: WorkspaceOption
  category?: { value: number }
  /** To change, or to publish when it is a moderator who reads it. */
  post?: object
  isReview?: boolean
  /** To copy. */
  fromPost?: object
  /** Booked for a post that is still to be written. */
  slot?: object
}

/** What the bars, the menus and live notifications start in features that they don't know. */
export interface Actions {
  openSearch(): void
  openTree(): void
  openMissions(): void
  /** Opens the person's own work on a mission; with a store, the work that they review. */
  openRealization(missionId: number, levelId?: number): void
  openComposer(preset?: ComposerPreset): void
  /** Somebody comes near a button that opens it: it then opens at once. */
  prepareComposer(): void
  /** Lets the user choose where to write. */
  chooseWorkspace(workspaces: WorkspaceOption[]): void
  setSpringboardOptions(options: SpringboardOptions): void
  showSpringboard(options: SpringboardOptions): void
  toggleSpringboard(options: SpringboardOptions): void
  previewPost(post: { id: number; overrideTitle?: string }): void
  /** Shows a video or sound in a pop-up; answers false for an address that it can't play. */
  playMedia(media: { url: string; title?: string }): boolean
  showAchievement(notification: object): void
  /** Takes part in a survey that is asked live, or presents it. */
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

const registered = shallowReactive<Partial<Actions>>({})

/** Called by a feature as it loads; from then on the buttons that need the action show. */
export const registerActions = (actions: Partial<Actions>) => Object.assign(registered, actions)

/** Until all areas are there, every action counts as offered: nothing appears late. */
export const hasAction = (name: keyof Actions) => name in registered || areOthersMissing()

type Action<Name extends keyof Actions> = (...values: Parameters<Actions[Name]>) => ReturnType<Actions[Name]>

async function runOnceThere<Answer>(run: () => Answer) {
  const isThere = await loadOtherAreas().catch(() => null)
  if (isThere) return run()
  releaseTyping()
  tellMissing()
}

/** Does nothing when no feature offers the action. One whose area is still on its way runs once that is there. */
export function runAction<Name extends keyof Actions>(name: Name, ...values: Parameters<Actions[Name]>) {
  const run = () => (registered[name] as Action<Name> | undefined)?.(...values)
  return name in registered || !areOthersMissing() ? run() : runOnceThere(run)
}
