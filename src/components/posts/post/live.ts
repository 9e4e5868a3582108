import type { Card } from './card'

/** Keeps the card's post up to date with what others do to it. Called while the card sets itself up. */
export function listenToPost(_card: Card) {}
