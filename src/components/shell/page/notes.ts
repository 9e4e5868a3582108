import type { Component, InjectionKey, Ref } from 'vue'

interface Notes {
  /** What the screen is for: right after its title. */
  about?: Readonly<Ref<string | undefined>>
  /** Below the title and the buttons beside it. */
  notes?: Component
}

/** What an area says on each of its screens. */
export const pageNotes: InjectionKey<Notes> = Symbol('notes')
