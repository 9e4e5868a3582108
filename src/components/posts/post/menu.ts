import type { Card } from './card'

/** The menu of the three dots. */
export async function showActions(_card: Card) {}
