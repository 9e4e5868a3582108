import { beforeEach, expect, it } from 'vitest'
import { setUpPlatform } from './config/setup'
import { forgePictureUrl, picture } from './pictures'

beforeEach(() => setUpPlatform())

it.each([
  ['/api/download/attachments/5/internal.json', true],
  ['https://example.org/api/serre.png', true],
  ['/api/user/information?token=abc', false],
  ['/api/download/../user/information?token=abc', false],
  ['/api/download/%2e%2e/user/logout', false],
])('a record may show %s: %s', (address, isShown) => expect(picture.read(address)).toBe(isShown ? address : undefined))

it('keeps the name of a picture in its folder', () => {
  const read = (name: string) => new URL(forgePictureUrl('workspace/icon', name), 'https://intra.example').pathname
  for (const name of ['../../../user/logout', '%2e%2e/%2e%2e/user/logout', 'a?token=1'])
    expect(read(name)).toMatch(/download\/workspace\/icon\/[^/]+$/)
  expect(read('workspace-5.svg')).toMatch(/icon\/workspace-5\.svg$/)
})
