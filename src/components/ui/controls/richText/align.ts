interface Path {
  /** How far it has come in the old list. */
  end: number
  /** The last entries on it that both lists have. */
  common?: { start: number; shift: number; length: number; before: Path['common'] }
}

/** For each entry of a list, its place in a changed one, or -1. As many as possible keep their order. */
export function align(before: string[], after: string[]) {
  const places = before.map(() => -1)
  const listPlaces = (list: string[], others: string[]) => {
    const known = new Set(others)
    return [...list.keys()].filter((place) => known.has(list[place]))
  }
  // What the other list lacks can't have a place in it.
  const [old, now] = [listPlaces(before, after), listPlaces(after, before)]

  const paths: Record<number, Path> = { 1: { end: 0 } }
  for (let edits = 0; ; edits++)
    for (let shift = -edits; shift <= edits; shift += 2) {
      const [less, more] = [paths[shift - 1], paths[shift + 1]]
      const isAdded = shift === -edits || (shift !== edits && less.end < more.end)
      const start = isAdded ? more.end : less.end + 1
      let end = start
      while (end < old.length && end - shift < now.length && before[old[end]] === after[now[end - shift]]) end++
      let { common } = isAdded ? more : less
      if (end > start) common = { start, shift, length: end - start, before: common }
      paths[shift] = { end, common }
      if (end < old.length || end - shift < now.length) continue
      for (; common; common = common.before)
        for (let place = common.start; place < common.start + common.length; place++)
          places[old[place]] = now[place - common.shift]
      return places
    }
}
