/**
 * A finger that scrolls past a slider has already moved it by its first touch. As soon as the browser scrolls, the slider
 * goes back to where it was.
 */
export function keepSliders() {
  let touched: { slider: HTMLInputElement; value: string } | null = null

  function note({ target }: Event) {
    const isSlider = target instanceof HTMLInputElement && target.type === 'range'
    touched = isSlider ? { slider: target, value: target.value } : null
  }
  function putBack() {
    if (!touched) return
    const { slider, value } = touched
    touched = null
    if (slider.value === value) return // nobody has chosen what it stands on as long as nothing is chosen
    slider.value = value
    slider.dispatchEvent(new Event('input', { bubbles: true }))
  }
  addEventListener('pointerdown', note, true)
  addEventListener('pointercancel', putBack, true)
}
