/*
 * Joins the profile fields that administrators have added with the answers of each person, both
 * kept in collections of the store. The constructor hands people a callback that adds the answers
 * and the shown information to a person's description. Reading runs from contentsOf, which pairs
 * every field with its value, to answersOf, which reshapes the pairs, and on to card.
 */
import type { ProfileContent } from '../../src/services/people/profile/records'
import type { ProfileAnswer } from '../../src/core/user/records'
import { checkLine } from '../limits'
import type { Store } from '../store'
import type { People, Person } from './people'
import type { Settings } from './settings'

/** A profile field that the administrators have added. */
export type ProfileField = Omit<ProfileContent, 'value'> & { order?: number }

interface Answers {
  /** The id of the person. */
  id: number
  /**
   * Keyed by the id of the profile field, so one record holds all the answers of a person.
   */
  values: Record<number, string | number>
}

/** People's answers to the platform's own profile fields. */
export class Profiles {
  constructor(
    private readonly store: Store,
    people: People,
    private readonly settings: Settings,
  ) {
    people.describe((person) => ({
      user_profile_contents: this.answersOf(person),
      user_informations: this.shownInformation,
    }))
  }

  /** What names are followed by, such as the job or the store. */
  private get shownInformation() {
    return { show: this.settings.text('USER_INFORMATIONS') }
  }

  get fields() {
    return this.store.collection<ProfileField>('profile_fields')
  }
  private get answers() {
    return this.store.collection<Answers>('profile_answers')
  }

  contentsOf(person: Person): ProfileContent[] {
    const values = this.answers.get(person.id)?.values ?? {}
    // A field without an order is placed by its id, on the same scale: with no order, id 3 comes
    // after a field of order 2. An order of 0 counts as given. Fields without an answer stay in
    // the list with an empty value.
    return this.fields
      .all()
      .sort((one, other) => (one.order ?? one.id) - (other.order ?? other.id))
      .map(({ order: _order, ...field }) => ({ ...field, value: values[field.id] ?? '' }))
  }

  answersOf(person: Person): ProfileAnswer[] {
    return this.contentsOf(person).map(({ id, field_name, type, value }) => ({
      profile_content: { id, field_name, type },
      value,
    }))
  }

  save(person: Person, contents: { id?: number | null; value?: ProfileContent['value'] }[]) {
    // Starting from the earlier answers keeps those to fields that contents doesn't mention.
    // Unknown ids are skipped, a null value becomes empty text, and the last of two entries for
    // one field wins.
    const values = { ...this.answers.get(person.id)?.values }
    for (const { id, value } of contents) {
      const field = id && this.fields.get(id)
      if (field && field.type !== 'long_text') checkLine(value)
      if (field) values[field.id] = value ?? ''
    }
    this.answers.insert({ id: person.id, values })
  }

  forget({ id }: Person) {
    this.answers.remove(id)
  }

  /** The part of a profile that everybody can see. */
  card(person: Person) {
    return { ...this.publicPart(person), user_profile_contents: this.answersOf(person) }
  }

  /**
   * Properties are picked by name, so a new one on Person stays out of the card until it is listed
   * here.
   */
  private publicPart({ id, first_name, last_name, full_name, job, company, city, ...rest }: Person) {
    const { phone_number, phone_number_other, mobile_phone_number, show_email_in_directory } = rest
    const { image_profile_name, image_profile, employee, user_achievement, enabled } = rest
    return {
      id,
      first_name,
      last_name,
      full_name,
      job,
      company,
      city,
      phone_number,
      phone_number_other,
      mobile_phone_number,
      show_email_in_directory,
      image_profile_name,
      image_profile,
      employee,
      user_achievement,
      user_informations: this.shownInformation,
      enabled,
      email: show_email_in_directory ? rest.email : '',
    }
  }
}
