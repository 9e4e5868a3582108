import { sendRequest } from '@/core/request'
import { Levels } from '@/services/people/organisation/levels'
import type { Level, LevelConfig } from '@/services/people/organisation/records'

/** A level with the dimension that it belongs to. */
export interface ConfiguredLevel extends Level {
  config?: LevelConfig
}

/** The levels that the ranking can be narrowed to. */
export const askForLevels = () =>
  sendRequest(async (): Promise<ConfiguredLevel[]> => {
    const [levels, configs] = await Promise.all([Levels.getLevelsDetails(), Levels.getLevelConfigs()])
    return levels.map((level) => ({
      ...level,
      config: configs.find(({ index }) => Number(index) === Number(level.index)),
    }))
  })
