import { Http } from '@/core/http'
import type { DirectoryConfig } from './records'

/** How the platform sets its directory up for different groups of people. */
class DirectoryConfigsService {
  getDirectoryConfigs() {
    return Http.get<DirectoryConfig[]>('/directory-configs')
  }

  /** Rejects with 403 for whom no directory is meant. */
  getDirectoryConfigForUser() {
    return Http.get<DirectoryConfig[]>('/directory-configs/user')
  }

  postDirectoryConfig(config: Partial<DirectoryConfig>) {
    return Http.post<DirectoryConfig>('/directory-configs', config)
  }

  putDirectoryConfig(config: DirectoryConfig) {
    return Http.put<DirectoryConfig>(`/directory-configs/${config.id}`, config)
  }
}

export const DirectoryConfigs = new DirectoryConfigsService()
