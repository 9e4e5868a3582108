/*
 * Checks how names, initials and the extra information behind a name come out for the platform's
 * own people and for others. A spy on User.isInternal answers with a variable that the tests set,
 * and one sample person serves most of them.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { User } from '@/core/user/user'
import { findLineEnd, getInitials, getUserInformation, getUserName } from './userName'

/**
 * One index is a number and the other is text: "level_2" finds "Nord" because the lookup converts
 * both sides to numbers.
 */
const ana = {
  first_name: 'Ana',
  last_name: 'Lopez',
  employee: {
    levels: [
      { index: 1, name: 'Paris' },
      { index: '2', name: 'Nord' },
    ],
  },
}

/**
 * The spy reads this at each call, so a test can change sides halfway. Nothing resets it between
 * tests, so whoever depends on it sets it first.
 */
let isInternal = true
beforeEach(() => void vi.spyOn(User, 'isInternal').mockImplementation(() => isInternal))

it('shows last names to the own people only', () => {
  isInternal = true
  expect(getUserName(ana)).toBe('Ana\u00a0Lopez')
  expect(getUserName({ first_name: 'Ana' })).toBe('Ana\u00a0.')
  isInternal = false
  expect(getUserName(ana)).toBe('Ana\u00a0L.')
})

it('lets no name reach beyond its place', () => {
  isInternal = true
  const harmful = { first_name: `Ana${'\u0301'.repeat(300)}`, last_name: 'Lopez '.repeat(1000) }
  // Four accents of a heap stay. Seventeen times six characters make 102, enough to cut the
  // expected 100 from.
  expect(getUserName(harmful)).toBe(`Ana${'\u0301'.repeat(4)}\u00a0${'Lopez '.repeat(17).slice(0, 100)}…`)
  const honest = { first_name: 'Nguye\u0302\u0303n', last_name: 'عبد الرحمن' }
  expect(getUserName(honest)).toBe(`${honest.first_name}\u00a0${honest.last_name}`)
})

// The no-break space ends the first name: a hyphen after it doesn't count, and the result is 0.
it.each([
  ['Marie-Laure\u00a0Charpentier', 'Marie-Laure\u00a0'],
  ['Marie Laure\u00a0Le Goff', 'Marie Laure\u00a0'],
  ['Ana\u00a0Lopez-Garcia', ''],
  ['Ana\u00a0Lopez\u00a0(Nord-Est)', ''],
])('parts no first name: "%s"', (name, line) => expect(name.slice(0, findLineEnd(name))).toBe(line))

it.each([
  ['level_2', true, 'Nord'],
  ['level_3', true, ''],
  ['job', true, ''],
  ['', true, ''],
  ['level_2', false, ''],
])('adds for the setting "%s" (own people: %s) "%s"', (show, internal, text) => {
  isInternal = internal
  expect(getUserInformation(ana, { user_informations: { show } } as never)).toBe(text)
})

it('takes whole characters as initials', () => {
  // Initials are taken by code point; by code unit, half an emoji would be left.
  expect(getInitials({ first_name: 'élodie', last_name: '😀' })).toBe('É😀')
  expect(getInitials({ name: 'Support' })).toBe('S')
})
