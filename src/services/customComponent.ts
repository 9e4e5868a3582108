import { reactive } from 'vue'
import { go } from '@/core/router/router'

/** An entry of the back office's menu that a module of a customer's build adds. */
interface AdminCustomRoute {
  state: string
  /** Its class in the icon set. */
  icon: string
  /** Shown as it is. */
  label: string
}

class CustomComponentService {
  adminCustomRoutes: AdminCustomRoute[] = []

  addAdminCustomRoutes(route: AdminCustomRoute) {
    this.adminCustomRoutes.push(route)
  }

  goTo(state: string) {
    return go(state)
  }
}

export const CustomComponent = reactive(new CustomComponentService())
