import { apiPath, Http } from '@/core/http'
import type { DirectoryConfig } from './records'

/** Settings of the directory for different groups of people. */
class DirectoryConfigsService {
  getDirectoryConfigs() {
    return Http.get<DirectoryConfig[]>('/directory-configs')
  }

  /** Rejects with 403 for people who may not use any directory. */
  getDirectoryConfigForUser() {
    return Http.get<DirectoryConfig[]>('/directory-configs/user')
  }

  postDirectoryConfig(config: Partial<DirectoryConfig>) {
    return Http.post<DirectoryConfig>('/directory-configs', config)
  }

  putDirectoryConfig(config: DirectoryConfig) {
    return Http.put<DirectoryConfig>(apiPath`/directory-configs/${config.id}`, config)
  }
}

export const DirectoryConfigs = new DirectoryConfigsService()
