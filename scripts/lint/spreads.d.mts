/*
 * Types the lint rule against spreading an object literal into another.
 */
import type { Rule } from 'eslint'

export const noLiteralSpreads: Rule.RuleModule
