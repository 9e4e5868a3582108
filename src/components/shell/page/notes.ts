import type { Component, InjectionKey } from 'vue'

/** What an area says below the title of each of its screens. */
export const pageNotes: InjectionKey<Component> = Symbol('notes')
