import type { State } from '@/core/router/states'
import { states as directory } from './directory/states'
import { states as phonebook } from './phonebook/states'

export const states: State[] = [...directory, ...phonebook]
