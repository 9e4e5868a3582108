import type { Card } from './card'

/** Tells that the reader passes by a post that is new to them. Called while the card sets itself up. */
export function watchReading(_card: Card) {}
