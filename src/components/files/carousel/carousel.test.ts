/*
 * Checks which address the image viewer picks, how it moves through its images and when it offers
 * a download. The tests share the one `Carousel` object, so those that depend on its defaults call
 * `initCarouselState` first.
 */
import { beforeEach, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { Carousel, type CarouselImage } from './carousel'
import type { Post } from '@/services/posts/records'
import { getAddress, mayDownload, move } from './viewing'

beforeEach(setUpPlatform)

// The first row has capitals and a query after the extension, and still counts as a picture; the
// other pages' addresses don't, so the next source is taken.
it.each<[string, CarouselImage, boolean, string]>([
  [
    'its own address, when that is a picture',
    { id: 5, url: 'https://a.test/B.PNG?x' },
    false,
    'https://a.test/B.PNG?x',
  ],
  ['the picture of a link', { url: 'https://a.test/page', picture_url: 'https://a.test/1' }, false, 'https://a.test/1'],
  ['its stored file', { id: 5, url: 'https://a.test/page' }, false, '~download/attachments/5/internal.json?'],
  ['its public file', { id: 5 }, true, '~download/attachments/5/external.json'],
])('shows an image from %s', (_, image, external, address) => {
  Carousel.external = external
  expect(getAddress(image).replace(Config.staticUrl, '~')).toContain(address)
})

// Index 7 is beyond three images, so `show` starts at 0. Then (0 - 1 + 3) % 3 = 2, and (2 + 1 + 3)
// % 3 = 0.
it('goes round, and shows each image with its own legend or none', () => {
  Carousel.initCarouselState()
  Carousel.images = [{ id: 1, legend: 'first' }, { id: 2 }, { id: 3 }]
  Carousel.index = 7
  Carousel.show()
  expect([Carousel.index, Carousel.legend]).toEqual([0, 'first'])
  move(-1)
  expect([Carousel.index, Carousel.legend]).toEqual([2, null])
  move(1)
  expect([Carousel.index, Carousel.legend]).toEqual([0, 'first'])
})

it('offers no copy of what may only be looked at, in posts and in comments', () => {
  const isOffered = (viewed: object) => {
    // Without this, the post of one case would still count in the next.
    Carousel.initCarouselState()
    Object.assign(Carousel, viewed)
    return mayDownload()
  }
  const postOf = (security_level: number) => ({ post: { security_level } as Post })
  expect([{}, postOf(2), postOf(3), { securityLevel: 3 }].map(isOffered)).toEqual([true, true, false, false])
})
