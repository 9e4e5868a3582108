import { reactive } from 'vue'

/** The person's roles, their rights on workspaces, and the platform's switches that are on. Only the boot fills it. */
class RoleStoreService {
  private names = new Set<string>()

  has(name: string) {
    return this.names.has(name)
  }

  hasAny(names: string[]) {
    return names.some((name) => this.names.has(name))
  }

  getNames() {
    return [...this.names]
  }

  /** Rewrites the store in one step, so that no screen ever sees it half filled. */
  replace(names: Iterable<string>) {
    const next = new Set(names)
    for (const name of this.names) if (!next.has(name)) this.names.delete(name)
    for (const name of next) this.names.add(name)
  }
}

export const RoleStore = reactive(new RoleStoreService()) as RoleStoreService
