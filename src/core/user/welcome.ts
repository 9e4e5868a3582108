import { isPhoneShell } from '@/core/config/browser'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { computeLimits } from '@/core/config/setup'
import { Http } from '@/core/http'
import { RoleStore } from '@/core/roles'

interface PlatformInstance extends Partial<PlatformConfig> {
  name: string
  serverUrl: string
}

/** For builds that serve several customers: finds the chosen one by its code and makes it the current platform. */
class WelcomeService {
  /** Only letters, digits and "-": a code must not lead to another address. */
  getUrl(code: string) {
    if (!Config.instance_url || !/^[a-z0-9-]+$/i.test(code)) throw new Error('Not an instance code')
    return Config.instance_url.replace('{domain}', code.toLowerCase())
  }

  async getInstance(code?: string) {
    const address = code === undefined ? `${Config.apiUrl}/instance` : this.getUrl(code)
    const data = await Http.get<PlatformInstance | null>(address, { ignoreInterceptor: true })
    if (!data?.name || !hasSameOrigin(address, data.serverUrl)) throw undefined
    const { serverUrl, socketUrl } = data
    // What one server knows says nothing of the next.
    if (serverUrl !== Config.serverUrl) RoleStore.replace([])
    Config.setCurrentPlatform({
      ...Config.currentPlatform,
      ...data,
      ...computeLimits(data),
      title: data.name,
      apiUrl: `${serverUrl}/api`,
      staticUrl: data.staticUrl || `${serverUrl}/api/`,
      hostnames: [...new Set([location.hostname, new URL(serverUrl).hostname])],
      socket: { server: socketUrl || `${serverUrl}/`, path: '/socket' },
      isPhoneShell: isPhoneShell(),
    } as PlatformConfig)
  }
}

function hasSameOrigin(address: string, server: string) {
  return URL.canParse(server) && URL.canParse(address) && new URL(address).origin === new URL(server).origin
}

export const Welcome = new WelcomeService()
