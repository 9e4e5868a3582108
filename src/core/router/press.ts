/** Somebody may also hold a button down, or drag something. In ms. */
const longest = 1000
let underWay: Promise<void> | null = null

function begin() {
  const press = new Promise<void>((resolve) => {
    const end = () => void setTimeout(resolve) // after the click
    setTimeout(resolve, longest)
    for (const type of ['pointerup', 'pointercancel']) addEventListener(type, end, { capture: true, once: true })
  })
  underWay = press
  void press.then(() => underWay === press && (underWay = null))
}
addEventListener('pointerdown', begin, { capture: true, passive: true })

/**
 * A browser makes a click only of a press and a release on the same element. So no page comes between them: often the press
 * itself has asked for that page, as it has closed a list.
 */
export const whenReleased = () => underWay ?? undefined
