import type { Server } from '../server'
import { getFollowRules } from './followRules'
import { isAddressOf } from './organisation'
import type { Person } from './people'
import type { Employee } from './staff'

const unknown = { first_name: 'Utilisateur', last_name: 'anonyme', full_name: 'Utilisateur anonyme' }
const nothing = {
  job: '',
  city: '',
  company: '',
  birth_date: '',
  api_key: undefined,
  phone_number: '',
  phone_number_other: '',
  mobile_phone_number: '',
}

/** Leaves nothing behind that tells whose account it was. What they have written stays, without a name. */
export function anonymize(
  {
    people,
    profiles,
    organisation,
    notices,
    store,
  }: Pick<Server, 'people' | 'profiles' | 'organisation' | 'notices' | 'store'>,
  person: Person,
) {
  const { id, email, full_name } = person
  const employees = store.collection<Employee>('employees')
  for (const entry of employees.filter(({ user_id }) => user_id === id))
    employees.update(entry.id, { user_id: undefined })

  const address = `anonyme-${id}@demo.test`
  const { levels } = person.employee
  people.all.update(id, { ...unknown, ...nothing, email: address, username: address, employee: { levels } })
  people.setPicture(person, `initials-${id}.svg`)
  profiles.forget(person)

  const withoutThem = (addresses: string[] = []) => addresses.filter((one) => !isAddressOf({ email }, one))
  for (const { id: unitId, excluded_emails, manualUserEmails } of organisation.units.all())
    organisation.units.update(unitId, {
      excluded_emails: withoutThem(excluded_emails),
      manualUserEmails: withoutThem(manualUserEmails),
    })
  const rules = getFollowRules(store)
  for (const { id: ruleId, emails } of rules.all()) rules.update(ruleId, { emails: withoutThem(emails) })
  for (const { id: noticeId, title } of notices.all.filter((notice) => notice.title.includes(full_name)))
    notices.all.update(noticeId, { title: title.replaceAll(full_name, unknown.full_name) })
}
