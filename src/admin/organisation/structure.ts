import { shallowReactive } from 'vue'
import { ofPerson } from '@/core/user/person'
import { Levels } from '@/services/people/organisation/levels'
import type { Level, LevelConfig } from '@/services/people/organisation/records'

/** What the forms of these screens offer for choice. It comes with the list: nobody opens a form without it. */
export const structure = ofPerson(shallowReactive({ levels: [] as Level[], configs: [] as LevelConfig[] }))

export async function loadStructure() {
  const [levels, configs] = await Promise.all([Levels.getLevels(), Levels.getLevelConfigs()])
  Object.assign(structure, { levels, configs })
}

export const nameOfLevel = ({ id, name }: Pick<Level, 'id' | 'name'>) => name || `ID ${id}`
