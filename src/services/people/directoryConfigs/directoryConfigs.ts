import { Http } from '@/core/http'

export interface DirectoryConfig {
  id: number
  name: string
}

/** How the platform sets its directory up for different groups of people. */
class DirectoryConfigsService {
  /** Rejects with 403 for whom no directory is meant. */
  getDirectoryConfigForUser() {
    return Http.get<DirectoryConfig[]>('/directory-configs/user')
  }
}

export const DirectoryConfigs = new DirectoryConfigsService()
