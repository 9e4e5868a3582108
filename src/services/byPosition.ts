interface Positioned {
  position?: number | null
}

const toPlace = ({ position }: Positioned) => Number(position) || 0

/** For `sort`: what has no position comes first. */
export const byPosition = (one: Positioned, other: Positioned) => toPlace(one) - toPlace(other)
