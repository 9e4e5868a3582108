import { expect, test } from './fixtures'

const failure = 'Erreur de chargement'

test('a server that does not answer is told, and one press tries again', async ({ open, server }) => {
  const page = await open(null, '/favicon.svg')
  await page.route('**/api/**', (route) => route.abort())
  await page.goto('/posts')
  await expect(page.getByText(failure)).toBeVisible()
  await page.unroute('**/api/**')
  await page.getByRole('button', { name: 'Rafraîchir la page' }).click()
  await expect(page).toHaveURL(`${server.url}/login`)
  await expect(page.getByText(failure)).toBeHidden()
})

test('texts that cannot be loaded are told in words all the same', async ({ open }) => {
  const page = await open(null, '/favicon.svg')
  await page.route(/\/assets\/(french|en)-.*\.js/, (route) => route.abort())
  await page.goto('/login')
  await expect(page.getByText(/Erreur de chargement|Loading error/)).toBeVisible()
})

test('neither a live channel that never opens nor a forbidden storage keeps anybody out', async ({ open }) => {
  const page = await open('employee', '/favicon.svg')
  await page.route('**/socket/**', (route) => route.abort())
  await page.addInitScript(() => {
    for (const name of ['localStorage', 'sessionStorage'])
      Object.defineProperty(window, name, {
        get() {
          throw new DOMException('Denied', 'SecurityError')
        },
      })
  })
  await page.goto('/posts')
  await expect(page.getByRole('main')).toBeVisible()
  await expect(page).toHaveURL(/\/posts$/)
})

test('what is asked for ahead of the start is asked for once', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await page.reload()
  await expect(page.getByRole('article').first()).toBeVisible()
  const first = ['posts/all', 'users/login/history', 'user/information', 'languages/with/configs'].map(
    (path) => `/api/${path}`,
  )
  expect(asked.filter((path) => first.includes(path))).toEqual(first)
})
