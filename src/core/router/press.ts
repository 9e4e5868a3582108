/** Somebody may also hold a button down, or drag something. In ms. */
const longest = 1000
/** By then, a finger that was lifted has clicked, if it does. In ms. */
const tap = 50
let underWay: Promise<void> | null = null
let end = () => {}

function begin() {
  end()
  const press = new Promise<void>((resolve) => (end = resolve))
  underWay = press
  void press.then(() => underWay === press && (underWay = null))
  setTimeout(end, longest)
}
const listen = (type: string, hear: () => void) => addEventListener(type, hear, { capture: true, passive: true })
listen('pointerdown', begin)
listen('pointerup', () => void setTimeout(end, tap))
listen('pointercancel', () => end())
listen('click', () => void setTimeout(end)) // after what listens to it

/**
 * A browser makes a click only of a press and a release on the same element. So no page comes between them: often the press
 * itself has asked for that page, as it has closed a list.
 */
export const whenReleased = () => underWay ?? undefined
