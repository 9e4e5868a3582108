/*
 * Checks the `src` that `findMedia` gives for outside addresses: pages of video services become
 * player addresses with autoplay, media files keep their own, and the rest yield undefined.
 */
import { beforeEach, expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { findMedia } from './outsideVideos'

// With dailymotion restricted, its row below expects undefined although the address fits that
// service's pattern.
beforeEach(() => Object.assign(Config, { restrictedExternalDependencies: ['dailymotion'], hostnames: [] }))

test.each([
  [
    'https://www.youtube.com/watch?list=a&v=dQw4w9WgXcQ',
    'https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ?autoplay=1',
  ],
  ['https://youtu.be/dQw4w9WgXcQ?t=4', 'https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ?autoplay=1'],
  ['https://vimeo.com/76979871', 'https://player.vimeo.com/video/76979871?autoplay=1'],
  ['https://www.orival.test/film.MP4?size=2', 'https://www.orival.test/film.MP4?size=2'],
  ['https://www.youtube.com/', undefined],
  ['https://evil.test/www.youtube.com/watch?v=dQw4w9WgXcQ', undefined],
  ['https://www.dailymotion.com/video/x8abc', undefined],
  ['javascript:alert(1)//.mp4', undefined],
  ['film.mp4', undefined],
])('plays %s only from where it may', (address, src) => {
  // `findMedia` answers null for what can't be played, which the optional chaining turns into
  // undefined.
  expect(findMedia(address)?.src).toBe(src)
})
