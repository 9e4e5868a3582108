/*
 * Joins the states of the directory, the phonebook and the profile into one list.
 */
import type { State } from '@/core/router/states'
import { states as directory } from './directory/states'
import { states as phonebook } from './phonebook/states'
import { states as profile } from './profile/states'

export const states: State[] = [...directory, ...phonebook, ...profile]
