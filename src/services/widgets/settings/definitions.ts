/*
 * Builds the setting definitions that the tables consist of. The small builders fill in a key, a
 * name and the properties of one type of input, while when, whenAll and whenAny return fragments
 * that callers pass or spread as `more`. Because `more` is spread last, it overrides what a
 * builder has set.
 */
import type { WidgetCondition, WidgetFieldDefinition, WidgetPicker } from './records'

// Short functions that create the settings in the tables.

type More = Partial<WidgetFieldDefinition>
type Choice = [value: string | boolean, name: string]

export const text = (key: string, name: string, more?: More): WidgetFieldDefinition => ({ key, name, ...more })
export const link = (key: string, name: string, more?: More) => text(key, name, { isLink: true, ...more })

/** A choice that can't be left empty, unless `more` says otherwise. */
export const choice = (
  key: string,
  name: string,
  value: string | boolean,
  choices: Choice[],
  more?: More,
): WidgetFieldDefinition => ({
  key,
  name,
  value,
  values: choices.map(([value, name]) => ({ value, name })),
  required: true,
  ...more,
})

/**
 * An undefined starting value leaves the `value` property out, while 0 is kept. Callers pass
 * undefined to reach `more` without a starting value.
 */
export const slider = (
  key: string,
  name: string,
  [min, max, step]: [min: number, max: number, step: number],
  unit: string,
  value?: number,
  more?: More,
): WidgetFieldDefinition => ({ key, name, min, max, step, unit, ...(value !== undefined && { value }), ...more })

export const picker = (special: WidgetPicker, key: string, name: string, more?: More): WidgetFieldDefinition => ({
  key,
  name,
  special,
  ...more,
})

export const color = (key: string, name: string, more?: More) => picker('colors', key, name, more)

const condition = (
  key: string,
  value: WidgetCondition['value'],
  operator: WidgetCondition['operator'] = '=',
): WidgetCondition => ({ key, operator, value })

/** The setting only applies while another one has this value. */
export const when = (...test: Parameters<typeof condition>) => ({ condition: condition(...test) })
/**
 * This fills `conditions`, which isApplicable prefers to `condition`, so spreading both this and
 * when into one definition doesn't add the tests up.
 */
export const whenAll = (...tests: Parameters<typeof condition>[]) => ({
  conditions: tests.map((test) => condition(...test)),
})
/**
 * The flag makes one passing test enough; without it all of them must pass.
 */
export const whenAny = (...tests: Parameters<typeof condition>[]) => ({
  ...whenAll(...tests),
  atLeastOneConditionIsTrue: true,
})

/**
 * These objects are shared between tables, so copy them before changing a property.
 */
export const targets: WidgetFieldDefinition[] = [
  picker('organizationUnits', 'organizationUnits', 'UI_USER_GROUPS', { hint: 'UI_WITHOUT_ANY_GROUP_EVERYBODY_SEES' }),
  picker('organizationUnits', 'excludedOrganizationUnits', 'UI_EXCLUDED_USER_GROUPS'),
]
