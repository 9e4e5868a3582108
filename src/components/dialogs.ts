import type { Dialog } from '@/core/modal/modal'

/** The dialogs that every screen can open, in the order in which the page holds them. */
export const dialogs: Dialog[] = []
