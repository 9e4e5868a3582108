/*
 * Runs `prepareContent` with the real parser on columns and on a video.
 */
import { beforeAll, expect, it } from 'vitest'
import { parse } from '@/presentation/html/markup'
import { loadOrder } from '@/presentation/html/untangle'
import { prepareContent } from './content'

// The parser relies on this having finished.
beforeAll(loadOrder)

it('lays out the columns that stand alone in their paragraphs, and frames videos', () => {
  // The last paragraph has words before its `[cols]`, so that one must stay as text, while a
  // paragraph with a class still counts.
  const columns = '<p>[cols]</p><p class="x">[col-2]</p><p>un</p><p>[/col]</p><p>[col-4]</p><p>deux</p><p>[/col]</p>'
  expect(prepareContent(`${columns}<p>[/cols]</p><p>voir [cols]</p>`, parse)).toBe(
    '<div class="cols"><div class="col col-2"><p>un</p></div><div class="col col-4"><p>deux</p></div></div><p>voir [cols]</p>',
  )
  expect(prepareContent('<iframe class="ql-video" src="/x"></iframe>', parse)).toBe(
    '<div class="embed-responsive"><iframe class="ql-video" src="/x"></iframe></div>',
  )
})
