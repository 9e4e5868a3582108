/*
 * Checks that a document's address, with a query of its own, survives as one parameter of the
 * viewer's address, and that no viewer gives null.
 */
import { expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { getPreviewUrl } from './previewAddress'

test('a document address reaches the online viewer whole, when the build names one', () => {
  // Unencoded, the `&` in it would start a third parameter.
  const address = 'https://a.test/file?isFull=false&source=null'
  Config.documentViewerUrl = undefined
  expect(getPreviewUrl(address)).toBeNull()
  Config.documentViewerUrl = 'https://viewer.test/'
  const { searchParams } = new URL(getPreviewUrl(address)!)
  expect([...searchParams]).toEqual([
    ['url', address],
    ['embedded', 'true'],
  ])
})
