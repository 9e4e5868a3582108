/*
 * Covers the life of an account: registration, confirming an address, mailed links, changing a
 * password, editing the own record and deleting it. A new person starts disabled and is enabled by
 * `activate`, either at the end of registration or when the mailed validation token comes back.
 * Tokens of three kinds, 'validation', 'connection' and 'reset', connect the mails with the routes
 * that accept them. Wherever a password is set, the cheap checks and the comparison with used
 * passwords come before `sessions.setPassword`, so a refusal leaves the old one in force.
 */
import type { FastifyRequest } from 'fastify'
import { isEmail } from '../../src/core/addresses'
import { Each, Fields, Figure, Flag, Id, Named, type Sent, Text } from '../bodies'
import { checkNewPassword } from '../passwords'
import { anonymize, followNames } from '../records/anonymity'
import { type Person, hasRole } from '../records/people'
import { defineRoutes, found, needs, open, refuse, takes } from '../requests'
import { type Employee, readIdentity } from '../records/staff'

const identity = Each(
  Text,
  ...(['registration_type', 'email', 'first_name', 'last_name', 'registration_number'] as const),
  ...(['registration_number_suffix', 'birth_date_day', 'birth_date_month', 'birth_date_year'] as const),
)
/**
 * Contains all of `identity`, so a registration form can also go to `findEmployee` and
 * `readIdentity`.
 */
const registration = { ...identity, ...Each(Text, 'password', 'password_check'), email_validation_needed: Flag }
/**
 * Shared by two routes that each read a part of it: the reset by link reads `token`, the change in
 * the profile reads `old_password`.
 */
const newPassword = Each(Text, 'new_password', 'new_password_confirmation', 'old_password', 'token')

/** What people say of themselves. Some platforms keep it closed to their staff. */
const profileFields = {
  ...Each(Text, 'job', 'company', 'city', 'birth_date', 'phone_number', 'phone_number_other', 'mobile_phone_number'),
  show_email_in_directory: Flag,
}
/** The members of their own record that people can change. The client always sends the whole record. */
const ownFields = {
  ...profileFields,
  lang: Text,
  ...Each(Figure, 'default_subscription_type', 'activity_report_interval', 'last_notification_id_viewed_from_panel'),
}
const badge = Fields({ id: Figure, achievement: Id('wear badge') })

/** Registration, passwords and the own record. */
export default defineRoutes((server) => {
  const { api, store, people, badges, sessions, settings, mails, now } = server
  const employees = store.collection<Employee>('employees')
  followNames(server)

  // Creates a new token at each call. `PUT /validate/employee` accepts it and enables the person.
  // Besides registration, the route for magic links calls this for accounts that were never
  // confirmed.
  function mailValidation(person: Person) {
    const address = `/login?validation_token=${sessions.createToken('validation', person)}`
    mails.send({
      to: person.email,
      subject: 'Confirmez votre adresse e-mail',
      text: `Bonjour ${person.first_name},\n\nIl ne reste qu’une étape : confirmez que cette adresse est bien la vôtre.`,
      links: [{ label: 'Confirmer mon adresse', address }],
    })
  }

  /** Whoever names a colleague has as many tries to guess the rest as for a password. */
  async function findEmployee(form: Sent<typeof identity>) {
    const { name, isNamed, isEmployee } = readIdentity(form)
    const named = employees.filter(isNamed)
    // Without anybody of that name, the request ends here and no try is counted.
    found(named[0])
    const employee = named.find(isEmployee)
    // Tries are counted by name, not by employee, so people who share a name also share the count.
    // The outcome of the comparison is handed over as a boolean, and `found` below still has to
    // deal with a wrong guess.
    await sessions.tryOnce(`employee ${name}`, settings.mostRefusals, async () => Boolean(employee))
    return found(employee)
  }

  // Separate from `renewPassword` because the reset by link has to use up its token between this
  // check and setting the password.
  async function refuseUsed(person: Person, password: string) {
    if (await sessions.hasUsed(person, password, settings.json('PASSWORD_LIMIT', 0)))
      refuse(400, { error: 'NEW_PASSWORD_HAS_BEEN_ALREADY_USED' })
  }
  /** Sets what somebody has chosen in place of another password. */
  async function renewPassword(person: Person, password: string, session?: FastifyRequest['session']) {
    await refuseUsed(person, password)
    await sessions.setPassword(person, password, session)
  }

  /** The person can sign in from now on, and gets the points for it. */
  function activate(person: Person) {
    // Doesn't look whether the person is enabled already, so callers must, or the points would be
    // credited again. Registration calls it for a record it has just added, and the validation
    // route refuses enabled people first.
    people.all.update(person.id, { enabled: true })
    badges.credit(person, settings.json('ACTIVATION_ACCOUNT_POINTS', 0))
  }

  api.post('/checks/employees', takes({ user: Fields(identity) }, open), async ({ body }) => {
    const employee = await findEmployee(body.user ?? {})
    // `user_id` is set when an employee registers, so this answers 409 for somebody who already
    // has an account.
    if (employee.user_id) refuse(409)
    const { id, first_name, last_name } = employee
    return { id, first_name, last_name }
  })

  api.post('/users/registration', takes({ user: Fields(registration) }, open), async ({ body }) => {
    const form = body.user ?? {}
    // The client has already checked the identity, but its request could be forged.
    const isInternal = Boolean(form.registration_type)
    // Any non-empty `registration_type` makes the request internal, and it then can't go on
    // without a matching employee. External people skip the search, but can be shut out by the
    // setting below.
    const employee = isInternal ? await findEmployee(form) : undefined
    if (!isInternal && settings.isOn('IS_CLOSED_FOR_EXTERNAL')) refuse(403)

    // A sent name wins over the one in the employee's record. A blank one such as '  ' is trimmed
    // to '' and falls back to it. External people have no such record, so a blank name ends in
    // 400.
    const first_name = form.first_name?.trim() || employee?.first_name
    const last_name = form.last_name?.trim() || employee?.last_name
    if (!form.email || !isEmail(form.email) || !first_name || !last_name) refuse(400)
    const password = checkNewPassword(form.password, form.password_check, settings)
    // From here to the linking of the employee nothing is awaited, so two registrations at the
    // same time can't both pass this check. An await in between would allow two accounts for one
    // employee or address.
    if (employee?.user_id || people.byName(form.email)) refuse(409)

    // Who has shown nothing but an address has to own it, whatever the request says.
    const isProven = !isInternal || readIdentity(form).hasProof
    // External people always have to confirm. An employee with proof, no flag in the form and the
    // setting off gives false for all three parts, and is activated at once.
    const mustValidate = !isProven || form.email_validation_needed === true || settings.isOn('NEED_EMAIL_VALIDATION')
    const person = people.add({
      email: form.email,
      first_name,
      last_name,
      job: employee?.job ?? '',
      city: employee?.city ?? '',
      roles: isInternal ? ['ROLE_INTERNAL'] : [],
      employee: { id: employee?.id, levels: employee?.levels ?? [] },
      enabled: false,
      allow_sponsorship: true,
      created_at: now(),
    })
    // Marks the employee as taken, which is what the 409 here and in `/checks/employees` looks
    // for.
    if (employee) employees.update(employee.id, { user_id: person.id })
    await sessions.setPassword(person, password)
    if (mustValidate) mailValidation(person)
    else activate(person)
    return {}
  })

  api.put('/validate/employee', takes({ token: Text }, open), ({ body: { token } }) => {
    const known = found(sessions.findToken('validation', token))
    const person = found(people.all.get(known.personId))
    if (person.disable_reason) refuse(403)
    // People press the link twice, and it stays in their mails.
    if (person.enabled) refuse(409, { error: 'UI_ALREADY_VALIDATED' })
    // Expiry is checked after `enabled`, so an old link pressed again on an active account answers
    // UI_ALREADY_VALIDATED instead of a bare 400.
    if (known.expired) refuse(400)
    activate(person)
  })

  // The answer is always the same, so that nobody can find out who has an account.
  api.post('/magic/connection/mail', takes({ username: Text }, open), ({ body }) => {
    const person = people.byName(String(body.username ?? ''))
    // Enabled people get the two links, people who never confirmed get the validation mail again,
    // and nothing is sent for unknown names or accounts with a `disable_reason`.
    if (person?.enabled) {
      const connection = `/api/redirect/magic/connection/mail?token=${sessions.createToken('connection', person)}`
      mails.send({
        to: person.email,
        subject: 'Retrouvez l’accès à votre compte',
        text: `Bonjour ${person.first_name},\n\nVoici de quoi vous connecter ou choisir un nouveau mot de passe. Chaque lien sert une seule fois, pendant une heure.`,
        links: [
          { label: 'Me connecter', address: connection },
          { label: 'Choisir un nouveau mot de passe', address: `/reset/${sessions.createToken('reset', person)}` },
        ],
      })
    } else if (person && !person.disable_reason) mailValidation(person)
    return { message: 'RESET_SEND' }
  })

  // Only passes the token on to the page `/magic` and doesn't use it up. The encoding keeps it a
  // single value of the query.
  api.get<{ Querystring: { token?: string } }>('/redirect/magic/connection/mail', open, ({ query }, reply) =>
    reply.redirect(`/magic?user_token=${encodeURIComponent(query.token ?? '')}`),
  )

  api.post(
    '/users/change/password',
    takes(Each(Text, 'email', 'password', 'password_new', 'password_check'), open),
    async ({ body }) => {
      // Works without a session: the address and the present password show who is asking.
      // `password` is the present one here, `password_check` the repetition of `password_new`.
      const person = await sessions.findByPassword(body.email ?? '', body.password, settings.mostRefusals)
      if (!person) refuse(403, { error: 'PROFILE_WRONG_PASSWORD' })
      if (body.password_new === body.password) refuse(400, { error: 'NEW_PASSWORD_CANT_BE_SAME_AS_ACTUAL' })
      await renewPassword(person, checkNewPassword(body.password_new, body.password_check, settings))
    },
  )

  api.post('/users/reset/password', takes(newPassword, open), async ({ body }) => {
    const refuseLink = () => refuse(400, { error: 'LOGIN_RESET_PASSWORD_BAD_REQUEST' })
    const token = sessions.findToken('reset', body.token)
    // The `return` is needed for the types: TypeScript doesn't see a call of the unannotated
    // `refuseLink` as the end of the flow, so without it `token` could still be undefined below.
    if (!token || token.expired) return refuseLink()
    // The link can be used again if the password is refused.
    const password = checkNewPassword(body.new_password, body.new_password_confirmation, settings)
    await refuseUsed(found(people.all.get(token.personId)), password)
    // Other requests can run during the await above, so the first look at the token no longer
    // counts. A second request with the same link gets the same 400 as one with an unknown link.
    const person = sessions.useToken('reset', body.token) ?? refuseLink() // somebody else may have been faster
    await sessions.setPassword(person, password)
  })

  api.put('/users/change/profile/password', takes(newPassword), async ({ body, user, sender, session }) => {
    if (user !== sender) refuse(403)
    // Somebody who signed in by link isn't asked for the old password. Everybody else must give
    // it, and the number of wrong tries is limited.
    if (!session?.byLink && !(await sessions.findByPassword(user.username, body.old_password, settings.mostRefusals))) {
      refuse(400, { error: 'OLD_PASSWORD_IS_NOT_SAME_AS_ACTUAL' })
    }
    const password = checkNewPassword(body.new_password, body.new_password_confirmation, settings)
    await renewPassword(user, password, session)
  })

  const changing = takes({ user_modify: Fields({ ...ownFields, achievement: badge }) }, needs({ id: 'be person' }))
  api.put('/users/:id(\\d+)', changing, ({ body, user }) => {
    const { achievement: chosen, ...sent } = body.user_modify ?? refuse(400)
    const isClosed = settings.isProfileClosed(user)
    // Null empties a member only if it holds text now: a city 'Lyon' sent as null becomes ''. For
    // flags, figures and `lang`, null means no change, and the member is left out.
    const changes: Partial<Person> = Object.fromEntries(
      Object.entries(sent).flatMap(([field, value]) => {
        // Closed members are dropped without an error, because the client sends them along even
        // when the person changed something else.
        if (isClosed && field in profileFields) return []
        const isEmptied = value === null && typeof user[field as keyof Person] === 'string' && field !== 'lang'
        return value === null && !isEmptied ? [] : [[field, value ?? '']]
      }),
    )
    // If no badge is found, `user_achievement` stays out of the changes. Otherwise the badge is
    // stored in the form that clients receive, made for no particular reader.
    const worn = badges.all.get(chosen?.achievement)
    if (worn) changes.user_achievement = { id: chosen!.id ?? undefined, achievement: badges.toWire(worn, null) }
    people.all.update(user.id, changes)
  })

  // Requests from staff are decided by administrators; all other accounts are deleted at once.
  api.post('/users/ask/delete', ({ user }) => {
    if (settings.isProfileClosed(user)) refuse(403)
    // Employees only cause mails to those who decide, and their account stays as it is. For others
    // the account is closed, the sessions end, and the record is read anew before it is made
    // anonymous.
    if (!hasRole(user, 'ROLE_INTERNAL')) {
      people.close(user)
      sessions.endAll(user.id)
      return anonymize(server, people.all.get(user.id)!)
    }
    const text = `${user.full_name} (${user.email}) demande la suppression de son compte.`
    const chiefs = people.all.filter((one) => hasRole(one, 'ROLE_SUPER_ADMIN')).map(({ id }) => id)
    for (const { email } of people.deciders(chiefs))
      mails.send({ to: email, subject: 'Demande de suppression de compte', text })
  })

  api.post('/users/reports', takes({ user_id: Named('know person') }), ({ named, user }) => {
    const { id } = named.person
    // The same request reports and withdraws. With [4, 9] stored, sending 9 leaves [4] and answers
    // `removed`; sending 9 again gives [4, 9] and answers `user_reported`.
    const isReported = user.users_reported.includes(id)
    const others = user.users_reported.filter((reported) => reported !== id)
    people.all.update(user.id, { users_reported: isReported ? others : [...others, id] })
    return isReported ? { removed: id } : { user_reported: { id } }
  })
})
