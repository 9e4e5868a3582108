import { isWithin, Route } from '@/core/router/router'
import { application } from '@/core/settings/catalogue/application'
import { features } from '@/core/settings/catalogue/features'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { getMenu } from './menu'

interface Preparation {
  state: string
  /** The switch of the platform that shows people what is prepared there. */
  needs: string
  position?: number
  /** The screen itself says what the switch does. */
  hasOwnNote?: boolean
}

const preparations: Preparation[] = [
  { state: 'auth.admin.navbar', needs: 'HAS_DYNAMIC_NAV', hasOwnNote: true },
  { state: 'auth.admin.navbar-widgets', needs: 'HAS_DYNAMIC_NAV', hasOwnNote: true },
  // The columns beside the posts need no switch.
  { state: 'auth.admin.widgets', needs: 'HAS_SPRINGBOARD', position: 3 },
  { state: 'auth.admin.tags', needs: 'HAS_ADMIN_TAGS' },
  { state: 'auth.admin.triggers', needs: 'HAS_ADMIN_TAGS' },
  { state: 'auth.admin.achievements', needs: 'HAS_TROPHIES' },
  { state: 'auth.admin.tracks', needs: 'HAS_TRACKS' },
  { state: 'auth.admin.sharedDocuments', needs: 'HAS_RESOURCES_SPACE' },
  { state: 'auth.admin.helpdesk.articles', needs: 'HAS_HELPDESK' },
  { state: 'auth.admin.helpdesk.categories', needs: 'HAS_HELPDESK' },
  { state: 'auth.admin.sponsorship-client', needs: 'HAS_SPONSORSHIP_CLIENT' },
  { state: 'auth.admin.export-pdf', needs: 'HAS_WORKSPACE_EXPORT_PDF' },
  { state: 'auth.admin.directory-config', needs: 'HAS_EMPLOYEE_DIRECTORY_V2' },
]

/** The switch that shows people what the current screen prepares. */
export function findSwitch() {
  const found = preparations.find(
    ({ state, position }) => isWithin(`${state}.**`) && (!position || position === Number(Route.params.position)),
  )
  if (!found) return null
  const rows = [application, ...features].flatMap((group) => group.rows)
  const name = t(rows.find(([each]) => each === found.needs)![1])
  return { name, isOn: User.hasRole(found.needs), hasOwnNote: found.hasOwnNote }
}

/** The menu's names for the screens whose content a switch shows. Whoever looks for the switch may use these words. */
export function getScreenNames(name: string) {
  const states = preparations.filter(({ needs }) => needs === name).map(({ state }) => state)
  return getMenu()
    .flatMap(({ entries }) => entries)
    .filter(({ state, editor = '' }) => states.includes(state) || states.includes(editor))
    .map(({ label }) => label)
}
