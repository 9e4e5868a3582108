/*
 * Checks that an article category page gives an empty search scope and sends no request. The
 * shared route is emptied after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import { askForPlace } from './place'

afterEach(() => Object.assign(Route, { name: '', params: {} }))

test('a category of articles is no place for posts: nobody is asked about it', async () => {
  const requests = answerRequests({})
  Object.assign(Route, { name: 'auth.blog.articles', params: { category: 3 } })
  expect(await askForPlace()).toEqual({})
  expect(requests).toEqual([])
})
