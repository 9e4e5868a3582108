import type { Card } from './card'

/** Reports the post, or withdraws the reader's report. */
export async function reportPost(_card: Card) {}

/** Reports the post's author, or withdraws the reader's report. */
export async function reportUser(_card: Card) {}
