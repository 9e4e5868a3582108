/** The place of the first element that reaches below a line; they stand one below the other. */
export function findFirst(elements: ArrayLike<Element>, line: number) {
  let [first, end] = [0, elements.length]
  while (first < end) {
    const middle = (first + end) >> 1
    if (elements[middle].getBoundingClientRect().bottom > line) end = middle
    else first = middle + 1
  }
  return first
}

/** The elements that reach between two lines. */
function findBetween(elements: HTMLCollection, top: number, bottom: number) {
  const found = []
  for (let index = findFirst(elements, top); index < elements.length; index++) {
    if (elements[index].getBoundingClientRect().top >= bottom) break
    found.push(elements[index])
  }
  return found
}

/** The posts within some screens of the view, the nearest first. Those in view have no distance. */
export function findAround(list: HTMLElement, scroller: HTMLElement, screens: number) {
  const { top, bottom, height } = scroller.getBoundingClientRect()
  const [start, end] = [top - screens * height, bottom + screens * height]
  return findBetween(list.children, start, end)
    .flatMap((batch) => findBetween(batch.children, start, end))
    .map((row) => {
      const box = row.getBoundingClientRect()
      const distance = Math.max(0, top - box.bottom, box.top - bottom) / height
      return { id: Number(row.querySelector<HTMLElement>('[data-post]')!.dataset.post), distance, row }
    })
    .sort((one, other) => one.distance - other.distance)
}
