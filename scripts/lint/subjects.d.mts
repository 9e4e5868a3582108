/*
 * Types the lint rule about selectors that are costly to restyle.
 */
import type { Rule } from 'eslint'

export const namedSubjects: Rule.RuleModule
