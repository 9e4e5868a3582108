/*
 * Types the lint rule about what late functions may read.
 */
import type { Rule } from 'eslint'

export const takenAtPress: Rule.RuleModule
