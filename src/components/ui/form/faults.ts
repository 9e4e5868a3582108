import { typedFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import { striptags } from '@/presentation/text'
import type { FormField } from './fields'
import { readMember } from './members'

/** What is wrong, by the name of the field; those of fields within others have both names: "values.0.label". */
export type Faults = Record<string, string>

/** A picture is worth a text. */
const isEmptyText = (value: string) => !striptags(value).trim() && !/<(img|iframe|video)\b/.test(value)

const isEmpty = (value: unknown) =>
  value === undefined ||
  value === null ||
  value === false ||
  (typeof value === 'string' && isEmptyText(value)) ||
  (Array.isArray(value) && value.every((each) => each === null || (typeof each === 'string' && !each.trim())))

const getNeed = ({ required }: FormField, model: object) =>
  typeof required === 'function' ? required(model) : (required ?? false)
export const isRequired = (field: FormField, model: object) => Boolean(getNeed(field, model))

/** A number field says itself which numbers it takes. */
function findWrongNumber({ props }: FormField, model: object, value: unknown) {
  const { min, max } = (typeof props === 'function' ? props(model) : (props ?? {})) as { min?: unknown; max?: unknown }
  if (typeof value !== 'number') return ''
  if (typeof min === 'number' && value < min) return t('UI_NUMBER_FROM', { min: typedFormat(min) })
  return typeof max === 'number' && value > max ? t('UI_NUMBER_TO', { max: typedFormat(max) }) : ''
}

export const getShown = (fields: FormField[], model: object) =>
  fields.filter(({ isShown }) => !isShown || isShown(model))

const join = (...names: (string | number)[]) => names.filter((name) => name !== '').join('.')

/** The records that lie within a field, by their place in it. */
function getInner({ holds }: FormField, value: unknown): [string | number, object][] {
  if (!value || typeof value !== 'object') return []
  return holds === 'one' ? [['', value]] : Object.entries(value).filter(([, each]) => each && typeof each === 'object')
}

export function findFaults(fields: FormField[], model: object): Faults {
  const faults: Faults = {}
  for (const field of getShown(fields, model)) {
    const value = readMember(model, field.name)
    const need = getNeed(field, model)
    const fault = isEmpty(value)
      ? need && (need === true ? 'UI_FILL_IN' : need)
      : field.check?.(value, model) || findWrongNumber(field, model, value)
    if (fault) faults[field.name || field.label] = t(fault)
    for (const [key, inner] of field.fields ? getInner(field, value) : [])
      for (const [name, text] of Object.entries(findFaults(field.fields!, inner)))
        faults[join(field.name, key, name)] = text
  }
  return faults
}

/** Those of the fields within one, by their names there. */
export function getInnerFaults(faults: Faults, ...keys: (string | number)[]): Faults {
  const prefix = join(...keys)
  if (!prefix) return faults
  const inner = Object.entries(faults).filter(([name]) => name.startsWith(`${prefix}.`))
  return Object.fromEntries(inner.map(([name, text]) => [name.slice(prefix.length + 1), text]))
}

/** Whether one of the faults lies in these fields, or in a group of them. */
export const areWrong = (fields: FormField[], faults: Faults = {}): boolean =>
  fields.some(({ name, label, fields: inner = [] }) =>
    name
      ? Object.keys(faults).some((fault) => fault === name || fault.startsWith(`${name}.`))
      : label in faults || areWrong(inner, faults),
  )
