/*
 * Mounts the video player in a detached box and tests it through its buttons, its quality list and
 * the video's own events. Each test goes through `play`, which also proves that no media element
 * exists before the press. Device, phone, alert and role states are shared between tests, so roles
 * and configuration are set again before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, type App } from 'vue'
import { Alert } from '@/core/alert/alert'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { RoleStore } from '@/core/roles'
import { Translate } from '@/core/translations/translate'
import { Config } from '@/core/config/config'
import type { PlayerProps } from './player'
import VideoPlayer from './VideoPlayer.vue'

const files = [480, 720, 1080].map((height) => ({ id: height, fileUrl: `/${height}.mp4`, resolution: { id: height } }))

beforeEach(() => {
  Translate.useStartTexts()
  RoleStore.replace([])
  Object.assign(Config, { apiUrl: '/api', staticUrl: '/api/' })
  // Mocks take the place of playing and loading, so the tests need no real media.
  HTMLMediaElement.prototype.play = vi.fn(async () => {})
  HTMLMediaElement.prototype.load = vi.fn()
})

/**
 * The app mounted last, kept so that a test can unmount it while the video still fills the screen.
 */
let app: App
async function play(props: Partial<PlayerProps> = {}) {
  const box = document.createElement('div')
  app = createApp(VideoPlayer, { src: '/api/download/attachments/1/internal.json', ...props })
  app.mount(box)
  expect(box.querySelector('video, audio, source')).toBeNull()
  box.querySelector('button')!.click()
  await vi.waitFor(() => expect(box.querySelector('video, audio')).not.toBeNull())
  return box
}
const findDownload = (box: Element) => box.querySelector<HTMLElement>('.icon-download')

test('loads nothing before a press, then a resolution that suits the line', async () => {
  const box = await play({ files })
  // 480 is the height that `getWantedHeight` gives when the browser reports no line speed, or one
  // of 5 at most.
  expect(box.querySelector('source')!.src).toMatch('/480.mp4')
  const quality = box.querySelector('select')!
  quality.value = '1080'
  quality.dispatchEvent(new Event('change'))
  await vi.waitFor(() => expect(box.querySelector('source')!.src).toMatch('/1080.mp4'))
})

test('offers the download only of what may leave the platform, and to administrators', async () => {
  const canDownload = async (props: Partial<PlayerProps>) => Boolean(findDownload(await play(props)))
  expect(await canDownload({ securityLevel: 2 })).toBe(true)
  expect(await canDownload({ securityLevel: 3 })).toBe(false)
  expect(await canDownload({ readOnly: true })).toBe(false)
  // The same read-only video is refused above, so only the role can make the difference.
  RoleStore.replace(['ROLE_ADMIN'])
  expect(await canDownload({ readOnly: true })).toBe(true)
})

test('asks before a confidential film is saved, as for any other file', async () => {
  const openUrl = vi.spyOn(Config, 'openUrl').mockResolvedValue()
  // The first question is turned down and the second accepted, which the two clicks below use up
  // in this order.
  const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancelBackdrop')).mockResolvedValueOnce()
  const button = findDownload(await play({ securityLevel: 2 }))!
  button.click()
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1))
  // Lets the refusal reach the player first; otherwise the next check could pass merely because
  // nothing had happened yet.
  await new Promise((resolve) => setTimeout(resolve))
  expect(openUrl).not.toHaveBeenCalled()
  button.click()
  await vi.waitFor(() => expect(openUrl).toHaveBeenCalledTimes(1))
})

test('counts as an open dialog while it fills the screen, and turns the phone back even when its card goes', async () => {
  const lock = vi.spyOn(Phone, 'lockOrientation').mockResolvedValue()
  const box = await play()
  box.querySelector('video')!.dispatchEvent(new Event('webkitbeginfullscreen'))
  expect(QVDevice.isFullScreen).toBe(true)
  // No event for leaving full screen is sent, so the reset must come from the unmounting itself.
  app.unmount()
  expect(QVDevice.isFullScreen).toBe(false)
  expect(lock.mock.calls).toEqual([['landscape'], ['portrait']])
})
