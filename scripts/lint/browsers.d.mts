/*
 * Types the ESLint rule on features that old browsers lack, and its style sheet parser.
 */
import type { Linter, Rule } from 'eslint'

export const knownToBrowsers: Rule.RuleModule
export const styleSheets: Linter.Parser
