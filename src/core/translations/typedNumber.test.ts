import { afterEach, expect, it } from 'vitest'
import { readNumber } from './typedNumber'

afterEach(() => (document.documentElement.lang = ''))

it.each<[language: string, typed: string, number: number | null]>([
  ['fr', '20', 20],
  ['fr', '-20', -20],
  ['fr', '−20', -20],
  ['fr', '– 20', -20],
  ['fr', '+20', 20],
  ['fr', ' 30 points ', 30],
  ['fr', '1 500 €', 1500],
  ['fr', '1\u202f234\u202f567,8', 1234567.8],
  ['fr', '12,5 %', 12.5],
  ['fr', '12.5', 12.5],
  ['fr', ',5', 0.5],
  ['fr', '1,500', 1.5],
  ['en', '1,500', 1500],
  ['en', '1,5', 1.5],
  ['en', '0,125', 0.125],
  ['de', '1.500', 1500],
  ['de', '1.234,5', 1234.5],
  ['fr', '4’946', 4946],
  ['de-CH', '1.500', 1.5],
  ['pt-PT', '1.500', 1500],
  ['fr', '007', 7],
  ['fr', 'moins 20', null],
  ['fr', '20-', null],
  ['fr', '10-12', null],
  ['fr', '10 ou 20', null],
  ['fr', '2 à 3', null],
  ['fr', '10 20', null],
  ['fr', '30 points de plus', null],
  ['fr', '2 k€', null],
  ['fr', '3 millions', null],
  ['fr', '3 km', 3],
  ['fr', '3 m', 3],
  ['fr', '5h30', null],
  ['fr', '1e3', null],
  ['fr', '1,2,3', null],
  ['fr', '12345678901234567890', null],
  ['fr', ',', null],
  ['fr', '', null],
])('reads in %s the text "%s" as %s', (language, typed, number) => {
  document.documentElement.lang = language
  expect(readNumber(typed)).toBe(number)
})
