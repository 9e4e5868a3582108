/*
 * Decides whether a setting applies by testing its conditions against the values of the settings
 * beside it, with isApplicable combining the results that holds gives.
 */
import type { KeyValue, WidgetCondition, WidgetFieldDefinition } from './records'

function holds({ key, operator, value }: WidgetCondition, siblings: KeyValue[]) {
  const sibling = siblings.find((each) => each.key === key)
  // A missing sibling fails even a '!=' condition.
  if (!sibling) return false
  // 'toFeed|toCategory' matches either value, while booleans and numbers are compared whole,
  // without conversion.
  const alternatives: unknown[] = typeof value === 'string' ? value.split('|') : [value]
  return alternatives.includes(sibling.value) === (operator === '=')
}

/** Whether a setting applies, which may depend on other settings of the same list or row. */
export function isApplicable(definition: WidgetFieldDefinition, siblings: KeyValue[]) {
  // A single `condition` counts only when `conditions` is absent.
  const { condition, conditions = condition ? [condition] : [], atLeastOneConditionIsTrue } = definition
  if (!conditions.length) return true
  const test = (each: WidgetCondition) => holds(each, siblings)
  return atLeastOneConditionIsTrue ? conditions.some(test) : conditions.every(test)
}
