import { reactive } from 'vue'
import { isWithin, router } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { descriptors, lazyStates } from './descriptors'
import type { NavbarContext, NavbarDescriptor, NavbarEntry } from './records'

interface NavbarState {
  name: string
  navbar: NavbarDescriptor
}

type StateRule = { type: string; state?: { name: string; self: { navbar?: NavbarDescriptor } } }

// Signing out is no state, but an entry may have this name.
const signOut = 'auth.logout'

/** Where the navigation bars can lead, and whether phones show theirs. */
class NavbarService {
  showNavbarStatus = true
  isModalNotificationsDisplayed = false

  /** The router's states come first: one of them replaces a built-in place of the same name. */
  getStates(): NavbarState[] {
    const rules = router.urlService.rules.rules() as unknown as StateRule[]
    const declared = rules.flatMap(({ state }) =>
      state?.self.navbar ? [{ name: state.name, navbar: state.self.navbar }] : [],
    )
    const described = Object.entries(descriptors).filter(([name]) => hasState(name))
    const states = [...described, ...Object.entries(lazyStates)].map(([name, navbar]) => ({ name, navbar }))
    return [...declared, ...states]
  }

  getNavbarStateForName(name: string) {
    return this.getStates().find((state) => state.name === name)?.navbar
  }

  isActive(globs: string[]) {
    return isWithin(...globs)
  }

  /** An entry shows once its target exists and the person may see it. */
  isEntryVisible(bar: NavbarContext, entry: NavbarEntry): boolean {
    if (entry.name && entry.name !== signOut && !hasState(entry.name)) return false
    return entry.isVisible?.(bar, entry) ?? true
  }

  /** Hides the bar on phones, for a screen that needs the room. */
  hideNavbar() {
    this.showNavbarStatus = false
  }

  showNavbar() {
    this.showNavbarStatus = true
  }

  isNavbarShown() {
    return this.showNavbarStatus
  }
}

export const Navbar = reactive(new NavbarService()) as NavbarService
