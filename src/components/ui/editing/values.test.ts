/*
 * Checks that links with the same words but different addresses can be told apart when two
 * versions are shown, and that `describeLost` writes the address out in the same way.
 */
import { expect, it } from 'vitest'
import { describeLost } from '@/components/composer/editor/lostWords'
import { showBoth } from './values'

it('tells texts apart whose links lead elsewhere, and keeps the addresses of lost ones', () => {
  const [own, theirs] = ['a', 'b'].map((name) => `<p>Voir <a href="https://${name}.test/">le plan</a></p>`)
  expect(showBoth('Texte', { own, theirs })).toEqual({
    label: 'Texte',
    own: 'Voir le plan (https://a.test/)',
    theirs: 'Voir le plan (https://b.test/)',
  })
  expect(describeLost({ id: 1, label: 'Texte', type: 'long_text', value: own }).text).toBe(
    'Voir le plan (https://a.test/)',
  )
})
