/*
 * Mounts the button for a found file and checks its title: without a level or at level 2 it offers
 * a download, at level 3 only a look.
 */
import { expect, it } from 'vitest'
import { createApp, h } from 'vue'
import { Translate } from '@/core/translations/translate'
import FileButton from './FileButton.vue'

it('promises no copy of a found file that may only be looked at', () => {
  // The two texts differ so that the title tells which label was chosen.
  Translate.texts = { UI_SEE_FILE: 'voir', DOWNLOAD_ATTACHMENT: 'télécharger' }
  const file = { id: 5, name: 'tarifs.pdf', type: 'application/pdf' }
  const getLabel = (level?: 2 | 3) => {
    const box = document.createElement('div')
    createApp(() => h(FileButton, { file, level, name: file.name })).mount(box)
    return box.querySelector('button')!.title
  }
  expect([getLabel(), getLabel(2), getLabel(3)]).toEqual(['télécharger', 'télécharger', 'voir'])
})
