import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import { Viewport } from '@/core/viewport'
import PhotoLibrary from './PhotoLibrary.vue'

test('a phone, whose filters are folded, leads from the photos of one store back to all', async () => {
  setUpPlatform()
  vi.spyOn(Viewport, 'is').mockImplementation((name) => name === 'xs')
  const requests = answerRequests({ 'GET /dashboard/photo/library': { library: [] } })
  Route.params = { levelId: 4 }
  const box = document.createElement('div')
  const app = createApp(PhotoLibrary)
  app.mount(box)
  const findReset = () => box.querySelector<HTMLElement>('.narrowed')
  findReset()!.click()
  await nextTick()
  expect(findReset()).toBeNull()
  app.unmount()
  const asked = requests.filter(({ url }) => url.pathname.endsWith('/library'))
  expect(asked.map(({ url }) => url.searchParams.get('levelFilter'))).toEqual(['4', ''])
})
