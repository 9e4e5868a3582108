import { flag, id, list, number, shape, text } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import type { DirectoryConfig } from './records'

// The bars ask for their label: the first page needs no more of the organisation.
const configShape = shape<DirectoryConfig>({
  id,
  name: text,
  enabled: flag,
  restrictedOrganizationalUnits: list(shape({ id })),
  directoryLevelConfigs: list(shape({ level: shape({ id }), directoryPosition: number, edit: flag })),
  displayConfigs: list(shape({ name: text })),
})

/** Settings of the directory for different groups of people. */
class DirectoryConfigsService {
  getDirectoryConfigs() {
    return Http.get('/directory-configs', { reads: list(configShape) })
  }

  /** Rejects with 403 for people who may not use any directory. */
  getDirectoryConfigForUser() {
    return Http.get('/directory-configs/user', { reads: list(configShape) })
  }

  postDirectoryConfig(config: Partial<DirectoryConfig>) {
    return Http.post<DirectoryConfig>('/directory-configs', config, { doubles: true })
  }

  putDirectoryConfig(config: DirectoryConfig) {
    return Http.put<DirectoryConfig>(apiPath`/directory-configs/${config.id}`, config)
  }
}

export const DirectoryConfigs = new DirectoryConfigsService()
