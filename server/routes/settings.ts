/*
 * Reads and writes settings that belong to the platform, a unit or a person, with owners written
 * as 'platform', 'unit:5' or 'person:12'. What people change for themselves passes through
 * ownChoice, which checks the name against two sets built once from the catalogue. Changes for the
 * platform or a unit depend on roles instead. Languages, custom translations and the reset of
 * points are handled here too.
 */
import { features } from '../../src/core/settings/catalogue/features'
import { personal } from '../../src/core/settings/catalogue/personal'
import { Anything, Fields, Flag, Known, List, Text } from '../bodies'
import { dateText } from '../dates'
import { defineRoutes, isTrue, only, open, refuse, takes } from '../requests'
import { hasRole } from '../records/people'
import { type Entry, ownersFor } from '../records/settings'

const entry = Fields({ name: Text, value: Anything, type: Text, allowEntities: Flag })
const setting = takes({ config: entry })

/** Texts that can be changed without being a super-administrator, and the role that is needed instead. */
const writers: Record<string, string> = {
  MISSIONS_CUSTOM_FORM: 'ROLE_SUPER_MISSION',
  AMBASSADOR_OF_THE_MONTH: 'ROLE_ADMIN',
}
const superAdmins = only('ROLE_SUPER_ADMIN')

const ownSettings = new Set(personal.rows.map(([name]) => name))
/**
 * Being in this set is not enough to change a switch: ownChoice also asks whether the setting is
 * on. Two names are added by hand to the features marked as manageable.
 */
const ownSwitches = new Set([
  ...['HAS_SPRINGBOARD_AUTO_OPEN', 'HAS_SPRINGBOARD_AUTO_OPEN_DESKTOP'],
  ...features.flatMap(({ rows }) => rows.flatMap(([name, , marks]) => (marks?.manageable ? [name] : []))),
])

/**
 * A missing entry, a missing name and an empty name are all refused, so callers go on with a name
 * that has text.
 */
const nameOf = (entry: Entry | null | undefined) => entry?.name || refuse(400)

/** Settings of the platform and of each person, languages, and the platform's own texts. */
export default defineRoutes(({ api, badges, settings, live, clock }) => {
  const origin = (request: { protocol: string; host: string }) => `${request.protocol}://${request.host}`
  // A function, so that each request reads the present value instead of the one from startup.
  const employeeConfigs = () => settings.json('EMPLOYEE_CONFIGS', [])
  // The $state in the address is sent as it stands; only the parts in braces are filled in.
  const ssoConfigs = (request: { protocol: string; host: string }) => ({
    sso_mobile_login_page: `${origin(request)}/identity?state=$state`,
    ssoNotInApp: true,
    mobile_sso_client_id: 'quorvel',
    mobile_sso_redirect_uri: `${origin(request)}/redirect`,
  })

  api.get('/configs', open, () => settings.flags())
  api.get('/text_configs', open, () => settings.textConfigs())
  api.get('/employee/configs', open, employeeConfigs)
  api.get('/sso_configs', open, ssoConfigs)

  api.get<{ Querystring: { allowToSwitch?: string; ou?: string } }>('/languages/with/configs', (request) => {
    const { allowToSwitch, ou } = request.query
    // Missing or unreadable text gives NaN, which like 0 means that no unit is chosen.
    const unit = Number(ou)
    const edited = unit ? (['platform', `unit:${unit}`] as const) : (['platform'] as const)
    // With allowToSwitch, the owners depend on the unit that is asked for and not on who is
    // asking: ou=5 gives 'platform' and 'unit:5'. The copy turns the read-only list into an
    // ordinary one.
    const owners = isTrue(allowToSwitch) ? [...edited] : ownersFor(request.user)
    return {
      enabled_languages: settings.enabledLanguages(),
      configs: settings.flags(owners),
      configsText: settings.textConfigs(owners),
      configsEmployee: employeeConfigs(),
      configsSSO: ssoConfigs(request),
      live_running: live.runningCampaigns.size > 0,
      app_urls: settings.json('APP_URLS', {}),
    }
  })

  api.get<{ Querystring: { override?: string } }>('/user/configs', ({ user, query }) =>
    settings.flags(query.override === 'false' ? ownersFor(user, false) : [`person:${user.id}`]),
  )
  api.get('/user/text/configs', ({ user }) => settings.textConfigs([`person:${user.id}`]))
  /** People set only what the catalogue leaves to them; some of it only where the platform has switched it on. */
  function ownChoice(config: Entry | null | undefined) {
    const name = nameOf(config)
    // A name from ownSettings passes at once, even if it is also a switch. Returning the name lets
    // callers use the check directly as an argument, so nothing is written after a refusal.
    return ownSettings.has(name) || (ownSwitches.has(name) && settings.isOn(name)) ? name : refuse(403)
  }
  api.post('/user/configs', setting, ({ user, body: { config } }) =>
    settings.setFlag(ownChoice(config), config?.value, `person:${user.id}`),
  )
  api.post('/user/text/configs', setting, ({ user, body: { config } }) =>
    settings.setText(ownChoice(config), config?.value, `person:${user.id}`),
  )

  /**
   * The form sends whole sections, and names the one setting that its person has changed. The others are as the form
   * found them: a colleague may have changed them since.
   */
  const sections = takes({ settings: List(entry), ou: Known('know unit'), changed: Text }, superAdmins)
  // The default is evaluated only when the list is missing, and ends the request before anything
  // is written.
  api.post('/admin/configs', sections, ({ body: { settings: sent = refuse(400), ou, changed } }) => {
    // Suppose A was changed, B is stored and C is not. For the platform A and C are written, which
    // gives C its first stored value; for a unit only A is. Without changed, everything sent is
    // written.
    const isMeant = ({ name }: Entry) => !changed || name === changed || (!ou && !settings.isStored(name ?? ''))
    const entries = sent.filter(isMeant)
    if (ou) return settings.setUnitFlags(ou, entries)
    for (const entry of entries) {
      // Any type marks the entry as a text; an entry without one is a flag. Entries for a unit
      // never get this far.
      if (entry.type) settings.setText(nameOf(entry), entry.value)
      else settings.setFlag(nameOf(entry), entry.value)
    }
  })

  api.get<{ Params: { name: string } }>('/text/config/:name', ({ params: { name }, user }) => {
    if (name.startsWith('SUPER_ADMIN') && !user.roles.includes('ROLE_SUPER_ADMIN')) refuse(403)
    return { name, value: settings.text(name) }
  })
  api.post('/text/configs', setting, ({ user, body: { config } }) => {
    // For a name that writers does not list, the second role is undefined, which leaves
    // ROLE_SUPER_ADMIN as the only role named.
    if (!hasRole(user, 'ROLE_SUPER_ADMIN', writers[nameOf(config)])) refuse(403)
    return settings.setText(nameOf(config), config?.value)
  })

  api.delete<{ Querystring: { since?: string } }>('/reset/points', superAdmins, ({ query }) => {
    // The time arrives in seconds, while clock counts milliseconds: 1000 becomes 1000000.
    const since = Number(query.since) * 1000
    // Written as a negation so that NaN, from a missing or unreadable time, is refused as well.
    // Testing for since <= 0 would let it through.
    if (!(since > 0 && since <= clock())) refuse(400)
    badges.resetPoints(dateText(new Date(since)))
  })

  api.get('/languages', () => settings.languages.all())
  api.get('/enabled/languages', () => settings.enabledLanguages())
  const switching = takes({ languages: List(Fields({ code: Text, enabled: Flag })), changed: Text }, superAdmins)
  api.post('/languages', switching, ({ body: { languages = refuse(400), changed } }) => {
    // An entry without enabled switches its language off, and one without a code is skipped.
    for (const { code, enabled } of languages)
      if (code && (!changed || code === changed)) settings.languages.update(code, { enabled: Boolean(enabled) })
  })

  // The JSON is sent as a string within JSON: the client decodes it twice.
  api.get('/custom_translations', open, (_request, reply) =>
    reply.type('application/json').send(JSON.stringify(settings.text('CUSTOM_TRANSLATIONS') || '{}')),
  )
})
