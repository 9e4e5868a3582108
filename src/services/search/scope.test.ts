/*
 * Checks that askForScope returns early on article pages, before category 3 is looked up or a
 * question shown. The shared route is emptied after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import { askForScope } from './scope'

afterEach(() => Object.assign(Route, { name: '', params: {} }))

test('a category of articles is no place for posts: nobody is asked about it', async () => {
  const requests = answerRequests({})
  Object.assign(Route, { name: 'auth.blog.articles', params: { category: 3 } })
  expect(await askForScope()).toEqual({})
  expect(requests).toEqual([])
})
