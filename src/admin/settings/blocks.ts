/*
 * Describes settings that are stored as texts on the server, each block joining form fields with
 * the conversion in both directions. loadBlock fetches the texts in the order of `names` and
 * `read` makes the form's model of them; saveBlock lets `write` turn the model back into texts and
 * sends them one by one. The helpers cover the common shapes, a single value, a count or a JSON
 * record, while the notification windows convert two texts together. Names, read and write are
 * tied by position alone, so a change to one needs the same change in the others.
 */
import { link, number, richText, select, text, tick, type FormField, type Option } from '@/components/ui/form/fields'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { AppSettings } from '@/core/settings/settings'
import { RoleStore } from '@/core/roles'
import { t } from '@/core/translations/translate'
import { sendFresh } from '@/core/sending/writes'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { Levels } from '@/services/people/organisation/levels'
import { getDayKey } from '@/services/slots/weekDays'
import { readJson, toInteger } from './values'

type Model = Record<string, unknown>

/** Settings that the catalogue doesn't hold: a few fields with a button of their own, for the whole platform. */
export interface Block {
  /** The texts of the server that hold them, written in this order. */
  names: string[]
  title?: string
  /**
   * The options are those that loadOptions gives, for blocks that have it.
   */
  fields: (options: Option[]) => FormField[]
  /** What the fields offer. */
  loadOptions?: () => Promise<Option[]>
  /**
   * Gets one item for each name, in the same order, and undefined where no config came back.
   */
  read: (texts: unknown[]) => Model
  /**
   * Must return one item for each name: saveBlock pairs them by index.
   */
  write: (model: Model) => unknown[]
  toFields?: (model: Model) => object
  button?: string
  isShown?: () => boolean
  /** Also offered while the settings of one organisational unit are shown. */
  isForUnits?: boolean
}

type One = Pick<Block, 'isShown' | 'loadOptions'> & { read?: (text: unknown) => unknown }
/**
 * A block for one text, kept in the model as `value`. The text is written back as it stands,
 * without JSON, so `read` has to accept the plain form.
 */
const one = (
  name: string,
  getField: (options: Option[]) => FormField,
  { read = String, ...more }: One = {},
): Block => ({
  names: [name],
  fields: (options) => [getField(options)],
  read: ([value]) => ({ value: read(value ?? '') }),
  write: ({ value }) => [value],
  ...more,
})
/**
 * A stored text that gives no integer is shown as 0.
 */
const count = (name: string, label: string, isShown?: Block['isShown']) =>
  one(name, () => number('value', label), { read: (value) => toInteger(value) ?? 0, isShown })

/** Texts or numbers under names of their own, stored together. */
const record = (name: string, blank: Model, labels: Record<string, string>) => ({
  names: [name],
  // The member called 'link' gets a link field, the others a text field. The keys of `labels` are
  // therefore also the keys that are stored.
  fields: () =>
    Object.entries(labels).map(([member, label]) => (member === 'link' ? link : text)(member, label, { isHalf: true })),
  // What is stored replaces `blank` as a whole; members that it lacks aren't filled in. The first
  // check is needed because typeof null is also 'object'. The copy of `blank` keeps edits in a
  // form out of the shared default.
  read: ([stored]: unknown[]) => {
    const value = readJson(stored)
    return value && typeof value === 'object' ? (value as Model) : { ...blank }
  },
  write: (model: Model) => [JSON.stringify(model)],
})

async function getUserDetails(): Promise<Option[]> {
  const [levels, configs] = await Promise.all([Levels.getLevels(), Levels.getLevelConfigs()])
  // Many levels share an index, and each index should be offered once. Converting first matters:
  // '2' and 2 would stay two entries in the Set, but become the single option 'level_2'.
  const indexes = [...new Set(levels.map(({ index }) => Number(index)))]
  // An index without a config is still offered, under the general word for level and its number.
  const nameOf = (index: number) => {
    const config = configs.find((each) => Number(each.index) === index)
    return config ? `${config.name} (${t('UI_LEVEL')} ${index})` : `${t('UI_LEVEL')} ${index}`
  }
  return [
    { name: t('UI_NO_INFORMATION'), value: '' },
    { name: t('COMPANY'), value: 'company' },
    { name: t('JOB'), value: 'job' },
    { name: t('UI_PHONE_NUMBER'), value: 'phone' },
    { name: t('EMAIL_SHORT'), value: 'email' },
    ...indexes.map((index) => ({ name: nameOf(index), value: `level_${index}` })),
  ]
}

async function getFolders(): Promise<Option[]> {
  const folders = await quietly(SharedDocuments.getAllCategoriesSimple()).catch((failure: ErrorBody) => {
    // Only a refusal counts as having no folders. Other failures are thrown on, so that a broken
    // request doesn't look like an empty list.
    if (!isRefused(failure)) throw failure
    return [] // the platform has no shared resources
  })
  // Ids become texts because `one` reads the stored value with String, and the chosen option has
  // to equal it.
  return [{ name: t('FOLDER_NO_FOLDER'), value: '' }, ...folders.map(({ id, name }) => ({ name, value: String(id) }))]
}

/**
 * These names are the keys of the model and the `name` of each stored day, so they must not be
 * translated; getDayKey gives the label. Their order is also the order in which the days are
 * written.
 */
const days = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday']
interface Day {
  name: string
  enabled: boolean
  openingStartDate: string | null
  openingEndDate: string | null
}
const isOn = ({ isLimited }: Model) => Boolean(isLimited)
/**
 * The hours of a day need both switches: the one for all windows and the one of the day.
 */
const isDayOn = (day: string) => (model: Model) => isOn(model) && (model[day] as Day).enabled
const hour = (day: string, member: string, label: string) =>
  text(`${day}.${member}`, `${t(getDayKey(day))} – ${t(label)}`, {
    isHalf: true,
    isShown: isDayOn(day),
    props: { placeholder: t(label), isLabelHidden: true },
  })

/** When people are notified. The hours stay on the page while the windows are off, but aren't stored. */
const windows: Block = {
  names: ['NOTIFICATIONS_SCHEDULING', 'NOTIFICATIONS_SCHEDULING_DATA'],
  title: 'NOTIFICATIONS_ACTIVATION',
  fields: () => [
    tick('isLimited', 'ENABLE_NOTIFICATIONS_ACTIVATION'),
    ...days.flatMap((day) => [
      tick(`${day}.enabled`, getDayKey(day), { isShown: isOn }),
      hour(day, 'openingStartDate', 'HOUR_START_PLACEHOLDER'),
      hour(day, 'openingEndDate', 'HOUR_END_PLACEHOLDER'),
    ]),
  ],
  // `isLimited` has three states: null, where nothing was set, is kept apart from false, and
  // `write` stores it differently. Anything but an array counts as no days, which is also what
  // comes back after saving with the windows off.
  read([limited, stored]) {
    const isLimited = readJson(limited) ?? ''
    const data = readJson(stored)
    const entries = Array.isArray(data) ? (data as Day[]) : []
    const blank = { enabled: false, openingStartDate: null, openingEndDate: null }
    // A day that isn't stored starts closed and without hours. The object is made anew for each
    // day, so ticking Monday can't change Tuesday.
    const readDay = (name: string) => entries.find((day) => day.name === name) ?? { name, ...blank }
    return {
      isLimited: isLimited === '' ? null : Boolean(isLimited),
      ...Object.fromEntries(days.map((day) => [day, readDay(day)])),
    }
  },
  toFields: (model) => (isOn(model) ? model : { isLimited: model.isLimited }),
  // The two texts follow the order of `names`: the switch, then the days. With the windows on,
  // seven days are written, Monday first, and one that the model lacks is written as not enabled.
  write: (model) => [
    JSON.stringify(model.isLimited ?? ''),
    JSON.stringify(isOn(model) ? days.map((day) => model[day] ?? { name: day, enabled: false }) : ''),
  ],
  button: 'SAVE_NOTIFICATIONS_SCHEDULE',
  isForUnits: true,
}

const protection = {
  name: 'ADMIN_RGPD_CONFIGURATION_NAME_LABEL',
  address: 'ADMIN_RGPD_CONFIGURATION_ADDRESS_LABEL',
  email: 'ADMIN_RGPD_CONFIGURATION_EMAIL_LABEL',
  form: 'ADMIN_RGPD_CONFIGURATION_FORM_LABEL',
  link: 'ADMIN_RGPD_CONFIGURATION_LINK_LABEL',
}
const suggested = {
  product: 'QV_PRODUCT_TITLE',
  social: 'QV_SOCIAL_TITLE',
  recruiting: 'QV_RECRUITING_TITLE',
  survey: 'QV_SURVEY_TITLE',
}

/** In the order of the page: before the points are reset and the languages, and after them. */
export const firstBlocks: Block[] = [
  count('SPONSORSHIP_POINTS', 'UI_POINTS_SPONSOR', () => RoleStore.has('ALLOW_SPONSORSHIP')),
  count('ACTIVATION_ACCOUNT_POINTS', 'ADMIN_QV_POINT_CONFIGURATION_LABEL'),
  count('PASSWORD_LIMIT', 'UI_NUMBER_PASSWORDS_REMEMBERED'),
  count('PASSWORD_DELAY', 'UI_HOW_LONG_PASSWORDS_VALID'),
  {
    ...record('RGPD_FORM', { name: '', address: '', email: '', link: '' }, protection),
    title: 'ADMIN_RGPD_CONFIGURATION_TITLE',
  },
  one('USER_INFORMATIONS', (options) => select('value', 'UI_INFORMATION_SHOWN_USER', options), {
    loadOptions: getUserDetails,
  }),
]
export const lastBlocks: Block[] = [
  {
    ...record('SUGGEST_CAMPAIGNS_POINTS', { product: 0, social: 0, recruiting: 0, survey: 0 }, suggested),
    title: 'SUGGEST_CAMPAIGNS_POINTS',
    button: 'SAVE_SUGGEST_CAMPAIGNS_POINTS',
  },
  {
    names: ['SIDE_CONTENT'],
    title: 'WYSIWYG_SIDE_CONTENT',
    fields: () => [richText('html', 'WYSIWYG_SIDE_CONTENT', { props: { toolbar: 'plain', isLabelHidden: true } })],
    // The text is stored as JSON, so it is parsed here and stringified again in `write`.
    read: ([stored]) => ({ html: readJson(stored) ?? '' }),
    write: ({ html }) => [JSON.stringify(html)],
    button: 'SAVE_WYSIWYG_SIDE_CONTENT',
  },
  windows,
  one('VISUAL_COLLECTION_ROOT_CATEGORY', (options) => select('value', 'UI_ROOT_FOLDER_PICTURE_COLLECTION', options), {
    loadOptions: getFolders,
  }),
]

/**
 * The requests run side by side, but Promise.all keeps the order of `names`, which `read` relies
 * on. If one fails, the block isn't loaded at all.
 */
export const loadBlock = async ({ names, read }: Block) =>
  read((await Promise.all(names.map((name) => AppSettings.getTextConfig(name)))).map((config) => config?.value))

/** The next text is sent once the one before has arrived. */
export async function saveBlock({ names, write }: Block, model: Model) {
  // All texts are made before the first is sent, so typing during the save can't mix two versions.
  // If one fails, the loop ends: those before it are stored, those after it aren't sent.
  const texts = write(model)
  for (const [index, name] of names.entries())
    await sendFresh(() => AppSettings.saveTextConfig({ name, value: texts[index] }))
}
