import type Quill from 'quill/core'
import { ListContainer } from 'quill/formats/list'
import { joinLines } from './lines'

type Lines = Quill['scroll']['children']
type Line = NonNullable<Lines['head']>

/** The library goes through all lines for each one that it adds, and copies all to read the next one. */
export function hurryOn({ editor, scroll }: Quill) {
  editor.getDelta = () => joinLines(scroll.lines().map((line) => line.delta()))
  const lists = Object.getPrototypeOf(scroll.children) as Lines
  lists.contains = function (this: Lines, line: Line) {
    // It also asks about lines of other lists, when a browser has joined two by itself.
    const isHere = line.parent?.children === this
    return isHere && (line.prev ? line.prev.next === line : line === this.head)
  }
}

/** The library begins a list with each entry, and then joins them two by two, again and again. */
export class WholeList extends ListContainer {
  optimize(...given: Parameters<ListContainer['optimize']>) {
    while (this.children.length && this.checkMerge()) {
      const next = this.next as WholeList
      next.moveChildren(this)
      next.remove()
    }
    super.optimize(...given)
  }
}
