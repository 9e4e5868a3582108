/*
 * Keeps copies of people's names in step with their accounts, and takes the names out when an
 * account is anonymized. followNames listens to changes of people and carries a new name into
 * notification titles and ambassador widgets. anonymize overwrites the account itself, then goes
 * through the register, units, follow rules, campaigns, notifications, widgets, mails and lastly
 * the mentions in all collections. It leaves notification titles to followNames, and both
 * recognise a person's notifications by the portraits that portraitsOf collects.
 */
import type { Server } from '../server'
import { getFollowRules } from './followRules'
import { isAddressOf } from './organisation'
import type { Person } from './people'
import type { Employee } from './staff'
import type { StoredWidget } from './widgets'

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

const unregistered: Partial<Employee> = {
  first_name: unknown.first_name,
  last_name: unknown.last_name,
  email: '',
  registration_number: '',
  registration_number_suffix: '',
  birth_date: '',
  job: '',
  city: '',
  phone_number: '',
  unique_synchronisation_id: undefined,
}

/** Colleagues have named them in their texts: the mention stays, without the name. */
function withoutName(text: string, id: number) {
  // The lookahead wants the word "mention" anywhere in the tag, and the quotes around the id keep
  // 4 from matching 42. The first group runs through nested opening spans up to the "@" before the
  // name, but not past a closing tag, so it can't reach an "@" further on in the text. What
  // follows up to the next "<" is the name.
  const mention = new RegExp(
    `(<(?=[^<>]*\\bmention\\b)[^<>]*\\bdata-id="${id}"[^<>]*>(?:<span[^<>]*>|[^<@])*@)[^<]*`,
    'g',
  )
  return text.replace(
    mention,
    (_, start: string) => start.replace(/(data-value=")[^"]*/, `$1${unknown.full_name}`) + unknown.full_name,
  )
}

type Known = Pick<Server, 'people' | 'workspaces' | 'files' | 'notices' | 'store'>

/** All portraits that notifications may show of somebody, also those of earlier years. Data feeds have pictures too. */
function portraitsOf({ workspaces, files }: Known, { id, image_profile_name }: Person) {
  const isOfFeed = (name: string) => workspaces.all.find(({ icon_name }) => icon_name === name)
  // A feed's icon may be uploaded by this person as well; counted as a portrait, it would make the
  // feed's notifications theirs.
  const uploads = files.uploads.filter((one) => one.picture && one.personId === id && !isOfFeed(one.id))
  return new Set([image_profile_name, toInitials(id), ...uploads.map((one) => one.id)])
}
const toInitials = (id: number) => `initials-${id}.svg`

interface Praised {
  user?: { value: number; name: string; image_profile_name?: string | null }
}
/**
 * The id may be stored as text, hence Number. Without a user it gives NaN, which equals no id.
 */
const isPraised = ({ key, value }: { key: string; value?: unknown }, id: number) =>
  key === 'ambassador' && Number((value as Praised | null)?.user?.value) === id

/** Notifications and widgets hold names in their texts: they follow when somebody is called otherwise. */
export function followNames(server: Known) {
  const { people, notices, store } = server
  people.all.follow((id, before) => {
    const person = id === null ? undefined : people.all.get(id)
    // Additions, removals and updates that leave the full name alone end here.
    if (!before || !person || before.full_name === person.full_name) return
    const { full_name: name, image_profile_name } = person
    const portraits = portraitsOf(server, person)
    for (const { id: noticeId, title, image } of notices.all.all())
      // Another person may have the same name, but not the same picture.
      if (title.includes(before.full_name) && (!image || portraits.has(image.split('/').at(-1)!)))
        notices.all.update(noticeId, { title: title.replaceAll(before.full_name, name) })
    const widgets = store.collection<StoredWidget>('widgets')
    for (const { id: widgetId, fields } of widgets.all()) {
      if (!fields.some((field) => isPraised(field, person.id))) continue
      // Only the name and picture are replaced; the rest of the value, such as the criterion and
      // the figure, is kept.
      const rename = (value: Praised) => ({ ...value, user: { ...value.user, name, image_profile_name } })
      const renamed = fields.map((field) =>
        isPraised(field, person.id) ? { ...field, value: rename(field.value as Praised) } : field,
      )
      widgets.update(widgetId, { fields: renamed })
    }
  })
}

/** Leaves nothing behind that tells whose account it was. What they have written stays, without a name. */
export function anonymize(
  server: Known & Pick<Server, 'profiles' | 'organisation' | 'campaigns' | 'mails'>,
  person: Person,
) {
  const { people, profiles, organisation, campaigns, files, notices, mails, store } = server
  // Read before the account is overwritten: the old address, name and portrait are what the later
  // steps search for.
  const { id, email, full_name, image_profile_name: portrait } = person
  const portraits = portraitsOf(server, person)
  // The directory lists the register. Its figures still need the entry, as of somebody who has left.
  const employees = store.collection<Employee>('employees')
  for (const entry of employees.filter(({ user_id }) => user_id === id))
    employees.update(entry.id, { ...unregistered, user_id: undefined, has_left: true })

  const address = `anonyme-${id}@demo.test`
  const { levels } = person.employee
  // This must come before setPicture: the change of name sets off followNames, which compares
  // notification images with the portraits, the current one among them. The employee record is
  // replaced as a whole, so that only the levels remain of it.
  people.all.update(id, { ...unknown, ...nothing, email: address, username: address, employee: { levels } })
  const picture = toInitials(id)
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

  for (const { id: campaignId, user_emails } of campaigns.all.all())
    if (user_emails?.length) campaigns.all.update(campaignId, { user_emails: withoutThem(user_emails) })

  for (const { id: noticeId, image = '' } of notices.all.all()) {
    const shown = image.split('/').at(-1)!
    // The image keeps its path and gets the initials as its last part, so "a/old.png" becomes
    // "a/initials-7.svg" for id 7. Notifications that show the initials already are left as they
    // are.
    if (shown && shown !== picture && portraits.has(shown))
      notices.all.update(noticeId, { image: image.replace(shown, picture) })
  }
  files.erase({ hard_name: portrait })

  // Nobody is praised without a name.
  const widgets = store.collection<StoredWidget>('widgets')
  for (const { id: widgetId, fields } of widgets.all())
    if (fields.some((field) => isPraised(field, id)))
      widgets.update(widgetId, { fields: fields.filter((field) => !isPraised(field, id)) })

  // Mails to the person go entirely; those to others stay, with the name and address replaced.
  mails.all.removeWhere(({ to }) => isAddressOf({ email }, to))
  for (const { id: mailId, subject, text } of mails.all.all()) {
    const forget = (words: string) => words.replaceAll(full_name, unknown.full_name).replaceAll(email, address)
    if (forget(subject + text) !== subject + text)
      mails.all.update(mailId, { subject: forget(subject), text: forget(text) })
  }

  for (const name of store.names()) {
    const collection = store.collection(name)
    for (const record of collection.all()) {
      const text = JSON.stringify(record)
      // Quotes inside a string are escaped in JSON, so a mention of id 7 reads data-id=\"7\" here.
      // This quick test spares the other records a rewrite.
      if (!text.includes(`data-id=\\"${id}\\"`)) continue
      // JSON.parse calls this for each value at any depth, so mentions are found without knowing
      // the fields of a collection.
      const forget = (_name: string, value: unknown) => (typeof value === 'string' ? withoutName(value, id) : value)
      collection.update(record.id, JSON.parse(text, forget))
    }
  }
}
