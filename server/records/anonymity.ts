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

/** Colleagues have named them in their texts: the mention stays, without the name. */
function withoutName(text: string, id: number) {
  const mention = new RegExp(
    `(<(?=[^<>]*\\bmention\\b)[^<>]*\\bdata-id="${id}"[^<>]*>(?:<span[^<>]*>|[^<@])*@)[^<]*`,
    'g',
  )
  return text.replace(
    mention,
    (_, start: string) => start.replace(/(data-value=")[^"]*/, `$1${unknown.full_name}`) + unknown.full_name,
  )
}

/** Leaves nothing behind that tells whose account it was. What they have written stays, without a name. */
export function anonymize(
  {
    people,
    profiles,
    organisation,
    workspaces,
    files,
    notices,
    store,
  }: Pick<Server, 'people' | 'profiles' | 'organisation' | 'workspaces' | 'files' | 'notices' | 'store'>,
  person: Person,
) {
  const { id, email, full_name, image_profile_name: portrait } = person
  const employees = store.collection<Employee>('employees')
  for (const entry of employees.filter(({ user_id }) => user_id === id))
    employees.update(entry.id, { user_id: undefined })

  const address = `anonyme-${id}@demo.test`
  const { levels } = person.employee
  people.all.update(id, { ...unknown, ...nothing, email: address, username: address, employee: { levels } })
  const picture = `initials-${id}.svg`
  people.setPicture(person, picture)
  profiles.forget(person)

  const withoutThem = (addresses: string[] = []) => addresses.filter((one) => !isAddressOf({ email }, one))
  for (const { id: unitId, excluded_emails, manualUserEmails } of organisation.units.all())
    organisation.units.update(unitId, {
      excluded_emails: withoutThem(excluded_emails),
      manualUserEmails: withoutThem(manualUserEmails),
    })
  const rules = getFollowRules(store)
  for (const { id: ruleId, emails } of rules.all()) rules.update(ruleId, { emails: withoutThem(emails) })

  // Also those of earlier years; data feeds have pictures too.
  const isOfFeed = (name: string) => workspaces.all.find(({ icon_name }) => icon_name === name)
  const uploads = files.uploads.filter((one) => one.picture && one.personId === id && !isOfFeed(one.id))
  const portraits = [portrait, ...uploads.map((one) => one.id)]
  for (const { id: noticeId, title, image = '' } of notices.all.all()) {
    const shown = portraits.find((name) => name && image.endsWith(name))
    if (!shown && !title.includes(full_name)) continue
    const named = title.replaceAll(full_name, unknown.full_name)
    notices.all.update(noticeId, { title: named, ...(shown && { image: image.replace(shown, picture) }) })
  }
  files.erase({ hard_name: portrait })

  for (const name of store.names()) {
    const collection = store.collection(name)
    for (const record of collection.all()) {
      const text = JSON.stringify(record)
      if (!text.includes(`data-id=\\"${id}\\"`)) continue
      const forget = (_name: string, value: unknown) => (typeof value === 'string' ? withoutName(value, id) : value)
      collection.update(record.id, JSON.parse(text, forget))
    }
  }
}
