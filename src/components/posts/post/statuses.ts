import type { Card } from './card'

/** The sheet in which the post gets another status. */
export async function editPostStatus(_card: Card) {}
