import { compareTexts } from '@/core/compareTexts'
import type { Level, LevelConfig } from '@/services/people/organisation/records'

const byName = (one: Level, other: Level) => compareTexts(one.name, other.name)

export interface LevelFilter {
  config: LevelConfig
  /** In the order of their names. */
  levels: Level[]
}

/** One filter for each dimension that the directory shows, in the order of their numbers. */
export function getLevelFilters(levels: Level[], configs: LevelConfig[], isOffered = (_index: number) => true) {
  const indexes = [...new Set(levels.map(({ index }) => Number(index)))].sort((one, other) => one - other)
  return indexes.flatMap((index): LevelFilter[] => {
    const config = configs.find((each) => Number(each.index) === index)
    if (!config?.show_in_directory || !isOffered(index)) return []
    const own = levels.filter((level) => level.name && Number(level.index) === index)
    return [{ config, levels: own.sort(byName) }]
  })
}

/** In the address, the ids are joined by ",". */
export const readIds = (text?: string | null) => (text ? text.split(',').map((id) => parseInt(id)) : []).filter(Boolean)
export const writeIds = (ids: number[]) => ids.join(',') || null

/** Replaces the chosen levels of one dimension. Returns all ids, ordered by dimension, without unknown ones. */
export function replaceLevels(ids: number[], levels: Level[], index: number, chosen: Level[]) {
  const known = ids.flatMap((id) => levels.find((level) => Number(level.id) === id) ?? [])
  const others = known.filter((level) => Number(level.index) !== index)
  return [...others, ...chosen].sort((one, other) => one.index - other.index).map(({ id }) => id)
}
