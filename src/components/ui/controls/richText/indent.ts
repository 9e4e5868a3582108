import { Parchment } from 'quill/core'

const { ClassAttributor, Registry, Scope } = Parchment

/** Further levels look the same to readers. */
const deepest = 5

/** How many levels, two letters wide, a margin from elsewhere is worth. */
function toLevel(line: HTMLElement) {
  const { marginLeft, fontSize } = getComputedStyle(line)
  return Math.ceil(parseFloat(marginLeft) / (2 * parseFloat(fontSize)) - 0.5) || 0
}

/** It would hold the line where it is. A first line that hangs out goes with it. */
function dropMargin(line: HTMLElement) {
  line.style.marginLeft = ''
  if (parseFloat(line.style.textIndent) < 0) line.style.textIndent = ''
  const blot = Registry.find(line) as Parchment.Formattable | null
  blot?.format('line', line.style.cssText)
}

/** How far a line stands from the margin: a level, or a step from where it stands. */
class Indent extends ClassAttributor {
  add(line: HTMLElement, value: string | number) {
    if (typeof value === 'number') return super.add(line, `${value}`)
    const hasMargin = line.style.marginLeft !== ''
    const before = hasMargin ? toLevel(line) : ((this.value(line) as number | undefined) ?? 0)
    const level = Math.min(before, deepest) + Number(value)
    if (level > deepest) return false
    if (hasMargin) dropMargin(line)
    if (level > 0) return super.add(line, `${level}`)
    this.remove(line)
    return true
  }

  value(line: HTMLElement) {
    return Number(super.value(line)) || undefined
  }
}

export const indent = new Indent('indent', 'ql-indent', { scope: Scope.BLOCK, whitelist: [...'12345678'] })
