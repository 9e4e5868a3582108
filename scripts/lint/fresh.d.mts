/*
 * Types the lint rule about waiting before a fresh request begins.
 */
import type { Rule } from 'eslint'

export const freshAtOnce: Rule.RuleModule
