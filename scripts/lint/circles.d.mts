/*
 * Types the search for import circles and the lint rule built on it.
 */
import type { Rule } from 'eslint'

interface Options {
  root: string
  types: boolean
  onDemand: boolean
}

export function findCircle(file: string, options: Options): { path: string; index?: number }[] | undefined
export const noCircles: Rule.RuleModule
