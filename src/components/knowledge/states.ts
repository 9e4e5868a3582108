/*
 * Joins the routes of the blog, helpdesk and resources into one list.
 */
import type { State } from '@/core/router/states'
import { states as blog } from './blog/states'
import { states as helpdesk } from './helpdesk/states'
import { states as resources } from './resources/states'

export const states: State[] = [...blog, ...helpdesk, ...resources]
