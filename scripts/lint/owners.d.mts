/*
 * Types the lint rule that asks whose state a module keeps.
 */
import type { Rule } from 'eslint'

export const knownOwners: Rule.RuleModule
