/*
 * Drives `Password` through the two places its rules are read from: the roles in `RoleStore` and
 * the fields of `Config`. The rules are built again on each call, so a change takes effect at
 * once. What `Password` keeps between calls is the text behind its hints.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { Password } from './password'

const managed = 'MANAGE_PASSWORD_RULES_FROM_ADMIN'
const upper = 'PASSWORD_AT_LEAST_AN_UPPERCASE'
const digit = 'PASSWORD_AT_LEAST_A_DIGIT'
const special = 'PASSWORD_AT_LEAST_A_SPECIAL_CHAR'
const runs = 'PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR'

describe('Password', () => {
  // `Config` is shared by the tests, so a setting that a row changes has to be reset here, or it
  // would reach the rows after it.
  beforeEach(() => {
    Object.assign(Config, { minimum_password_characters: 8, minimum_password_level: undefined })
    Object.assign(Config, { password_min_length: null, password_digit_min_length: null })
    RoleStore.replace([])
  })

  // With level 3, length is the one mandatory rule, so 3 - 1 = 2 optional ones must pass:
  // 'abcdefgh' has just lowercase letters, 'abcdefg1' adds a digit. An empty `password_min_length`
  // falls back to 8, while a count of 0 is kept and always met.
  it.each([
    // The build's rules apply: the administrators have only set a single switch.
    [[upper], {}, 'abcdefgh', true],
    [[], {}, 'abcdefg', false],
    [[], {}, '', false],
    [[], { minimum_password_characters: undefined }, 'abcdef', true],
    [[], { minimum_password_level: 3 }, 'abcdefgh', false],
    [[], { minimum_password_level: 3 }, 'abcdefg1', true],
    // The administrators' rules
    [[managed, upper, digit], {}, 'Abcdefg1', true],
    [[managed, upper, digit], {}, 'abcdefg1', false],
    [[managed], { password_min_length: 4 }, 'abcd', true],
    [[managed], { password_min_length: '' }, 'abcdefg', false],
    [[managed, digit], { password_digit_min_length: 2 }, 'abcdefg1', false],
    [[managed, digit], { password_digit_min_length: 2 }, '1abcdef2', true],
    [[managed, digit], { password_digit_min_length: 0 }, 'abcdefgh', true],
    [[managed, special], {}, 'abcdefg é`~', false],
    [[managed, special], {}, 'abcdefg"', true],
    [[managed, runs], {}, 'abcdeaAa', false],
    [[managed, runs], {}, 'abcde111', false],
    [[managed, runs], {}, 'abcde!!!', true],
  ])('with %j and %j, %j is valid: %s', (roles, settings, password, expected) => {
    RoleStore.replace(roles)
    Object.assign(Config, settings)
    expect(Password.isValid(password)).toBe(expected)
  })

  it('tells what the typed password still lacks', () => {
    Password.isValid('abcdefgh')
    expect(Password.getHints().map(({ matched }) => matched)).toEqual([true, false, true, false, false])
    expect(Password.getHints()[0].description).toMatch(/^PASSWORD_MIN_LENGTH \(.+\)$/)
    // `false` leaves the hints on 'abcdefgh', so the uppercase one stays unmet although this
    // password has capitals.
    Password.isValid('ABCDEFGH', false)
    expect(Password.getHints()[1].matched).toBe(false)

    RoleStore.replace([managed, digit, runs])
    // Hints are updated before an empty password is refused. Empty text contains no run, hence the
    // last hint is met.
    Password.isValid('')
    expect(Password.getHints()).toEqual([
      { description: 'PASSWORD_MIN_LENGTH', mandatory: true, matched: false },
      { description: digit, mandatory: true, matched: false },
      { description: runs, mandatory: true, matched: true },
    ])
  })
})
