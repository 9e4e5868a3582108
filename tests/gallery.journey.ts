/*
 * Drives a gallery page in a real browser, mostly by keyboard, and checks what its pickers,
 * dialogs, menus, lists, text fields and stored content then show. A test opens one piece through
 * the address fragment, acts as a user would, and compares roles, focus and text. The steps within
 * a test build on one another: later ones rely on the text, selection or focus that earlier ones
 * left. Checks through `expect` on a locator wait for the page, while values read with `evaluate`
 * or `boundingBox` are taken once, so a waiting check often stands before them. The last test
 * walks through the links of the gallery's navigation, at two window sizes.
 */
import type { Page } from '@playwright/test'
import { findSeriousFaults, loadAxe } from './accessibility'
import { desktop, expect, phone, settle } from './fixtures'
import { useFinger } from './fingers'
import { test } from './gallery'

/**
 * Without a piece the fragment ends at `components/ui/`. A second call within a test changes only
 * what follows the `#`, so the browser doesn't load the document anew for it.
 */
const open = (page: Page, piece = '') => page.goto(`/gallery.html#components/ui/${piece}`)

/** A comment's text field. The one before its editor has come knows no formats. */
async function openComment(page: Page) {
  // Focus comes first, then the wait until the very element with this role and name is also
  // `.ql-editor`. The locator is resolved afresh at each use, so the returned one finds the editor
  // even if another element had the focus before.
  await open(page, 'controls/richText/RichText')
  const comment = page.getByRole('textbox', { name: 'Commentaire' })
  await comment.focus()
  await comment.and(page.locator('.ql-editor')).waitFor()
  return comment
}

test('chooses in a picker, puts a list in order and leaves a dialog with the keyboard alone', async ({ page }) => {
  const { keyboard } = page
  await open(page)
  await page.getByRole('link', { name: 'Picker', exact: true }).focus()
  await keyboard.press('Enter')

  const shop = page.getByRole('combobox', { name: 'Magasin', exact: true })
  await shop.focus()
  await keyboard.type('magasin 1999')
  await keyboard.press('Enter')
  await expect(shop).toHaveValue('Magasin 1999')
  await expect(shop).toHaveAttribute('aria-expanded', 'false')

  // Delete has to hand the focus on to the button of Magasin 3. Were it lost with the deleted
  // button, the next key would go nowhere.
  await page.getByRole('combobox', { name: 'Magasins ciblés' }).focus()
  await keyboard.press('ArrowLeft')
  await keyboard.press('ArrowLeft')
  await keyboard.press('Delete')
  await expect(page.getByRole('button', { name: 'Retirer Magasin 2' })).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Retirer Magasin 3' })).toBeFocused()

  // Two steps up take the last of three entries to position 1. The focus has to travel with it, or
  // the second key would reach another entry. The message about the position need only be in the
  // document, so it may be hidden from sight.
  await page.getByRole('button', { name: 'Déplacer Commentaires' }).focus()
  await keyboard.press('ArrowUp')
  await keyboard.press('ArrowUp')
  await expect(page.getByRole('button', { name: /^Déplacer/ }).first()).toBeFocused()
  await expect(page.getByText('Commentaires : position 1 sur 3')).toBeAttached()

  await open(page, 'modal/Modal')
  // Kept in a variable because the same button must have the focus again once Escape has closed
  // the dialog.
  const opener = page.getByRole('button', { name: 'Courte' })
  await opener.focus()
  await keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: 'Partager' })).toBeVisible()
  await keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(opener).toBeFocused()
})

test('leaves no part of a dialog out with Tab, and nothing of the page in', async ({ page }) => {
  const { keyboard } = page
  await open(page, 'modal/Modal')
  await page.getByRole('button', { name: 'Courte' }).press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Partager' })
  const choice = dialog.getByRole('radio', { name: 'Toute l’entreprise' })
  // Matches only while something around the link is inert, so waiting for it means waiting for the
  // page to be shut off. Focus sent to it further down must have no effect and stay on the radio
  // button.
  const beneath = page.locator('[inert] a', { hasText: 'Username' })
  await beneath.waitFor() // the page is shut off once the dialog has been drawn
  await dialog.getByRole('button', { name: 'Demander' }).focus()
  await keyboard.press('Tab')
  await expect(choice).toBeFocused()
  await keyboard.press('Tab')
  await expect(dialog.getByRole('button', { name: 'Fermer' })).toBeFocused()
  await keyboard.press('Shift+Tab')
  await expect(choice).toBeFocused()
  await beneath.focus()
  await expect(choice).toBeFocused()
})

test('opens a menu beside a lasting notice, and walks it with the arrows', async ({ page }) => {
  const { keyboard } = page
  await open(page, 'alert/AlertLayer')
  await page.getByRole('button', { name: 'Message qui reste' }).click()
  await expect(page.getByText('Envoi en cours…')).toBeVisible()
  await page.getByRole('button', { name: 'Liste de choix' }).press('Enter')
  await expect(page.getByRole('dialog', { name: 'Statut' })).toBeFocused()
  // Home sets a known starting point whatever ArrowUp did before, so ArrowDown must end on
  // “Résolu”.
  for (const key of ['ArrowUp', 'Home', 'ArrowDown']) await keyboard.press(key)
  await expect(page.getByRole('button', { name: 'Résolu' })).toBeFocused()
  await keyboard.press('Enter')
  await expect(page.getByText('Réponse : Résolu')).toBeVisible()

  // Leaving with Escape is an answer too: the caller gets `cancelBackdrop` instead of waiting for
  // ever.
  await page.getByRole('button', { name: 'Confirmation' }).press('Enter')
  await expect(page.getByRole('dialog')).toBeFocused()
  await keyboard.press('Escape')
  await expect(page.getByText('Réponse : cancelBackdrop')).toBeVisible()
})

test('goes on by keyboard with a day of another month, and is as high while one chooses a month', async ({ page }) => {
  await open(page, 'controls/Calendar')
  // The last day of a neighbouring month that can still be chosen. Its name is read before the key
  // is pressed, since the calendar may then draw another month and this locator would find another
  // cell.
  const beside = page.locator('.cell.is-beside:not([aria-disabled=true])').last()
  const name = (await beside.getAttribute('data-about'))!
  await beside.press('Enter')
  await expect(page.locator('.cell:focus')).toHaveAttribute('data-about', name)

  const calendar = page.locator('.calendar').first()
  // A box is measured once, without waiting. The check for four rows therefore stands between the
  // two measurements, so that the second one is taken when the months are there. The heights must
  // be exactly equal, or the calendar would jump.
  const { height } = (await calendar.boundingBox())!
  await calendar.locator('.title').click()
  await expect(calendar.getByRole('row')).toHaveCount(4)
  expect((await calendar.boundingBox())!.height).toBe(height)
})

test('takes numbers as people write them, and says which it can’t read', async ({ page }) => {
  await open(page, 'controls/NumberField')
  const days = page.getByRole('spinbutton', { name: 'Durée' })
  // Each row holds what is typed, what the field shows afterwards and, where it can't be read, the
  // message. “1 500 €” becomes 1500, and the typographic minus of “−20” becomes a plain hyphen.
  // What can't be read stays as it was typed.
  for (const [typed, expected, fault] of [
    ['1 500 €', '1500'],
    ['2 à 3', '2 à 3', 'Indiquez un seul nombre.'],
    ['2,5', '2,5', 'Indiquez un nombre entier, sans virgule.'],
    ['−20', '-20'],
  ]) {
    await days.fill('')
    // Typed sign by sign, as `fill` would set the value without any key. Tab then leaves the field
    // before its value is compared.
    await days.pressSequentially(typed)
    await days.press('Tab')
    await expect(days).toHaveValue(expected)
    // A list demands exactly as many elements as it has entries: `[fault]` one message, `[]` none,
    // so that a message from the row before may not linger.
    await expect(page.getByText(/^Indiquez un/)).toHaveText(fault ? [fault] : [])
  }
  // Goes on from the last row: −20 and one step up make −19. Another row at the end would change
  // this number.
  await days.press('ArrowUp')
  await expect(days).toHaveValue('-19')
})

test('leads by keyboard to a folder within others', async ({ page }) => {
  await open(page, 'controls/tree/TreePicker')
  const folder = page.getByRole('region', { name: 'Un dossier' })
  await folder.getByRole('tree').focus()
  // The keys to the left must also close a branch, for “Noël” may no longer be shown when Enter
  // chooses “Vitrines”.
  for (const key of ['ArrowLeft', 'ArrowLeft', 'Enter']) await page.keyboard.press(key)
  await expect(folder.locator('output')).toHaveText('Vitrines')
  await expect(folder.getByRole('treeitem', { name: 'Noël' })).toHaveCount(0)
})

test('drags an entry within its own list, and scrolls a long one near its edge', async ({ page }) => {
  await open(page, 'controls/SortableList')
  await settle(page) // only the arrow keys work at once
  const nested = page.getByRole('region', { name: 'Listes emboîtées' })
  // The name is matched in part, and the word “avec” marks where the entry's own name ends.
  // Without it, “Étape 1” would also find “Étape 10”, and Playwright refuses to act on several
  // matches.
  const handle = (name: string) => page.getByRole('button', { name: `Déplacer ${name} avec`, exact: false })
  const drag = async (from: string, to: string) => {
    await handle(from).hover()
    await page.mouse.down()
    // Measured after the press but before the pointer moves, so the goal is where the entry stood
    // at the start. The last move by one pixel gives the list another pointer event once the
    // entries have come to rest.
    const target = (await handle(to).boundingBox())!
    await page.mouse.move(target.x + 20, target.y + 30, { steps: 8 })
    await page.waitForTimeout(200) // entries that still glide aside give way to nobody else
    await page.mouse.move(target.x + 21, target.y + 31)
    await page.mouse.up()
  }
  await drag('Accueil', 'Mobilité')
  await expect(nested.getByText('Formation, Mobilité, Accueil')).toBeVisible()
  // Over another list nothing is put in order, the own one neither.
  await drag('Vitrines', 'Formation')
  await expect(nested.getByText('Formation, Mobilité, Accueil')).toBeVisible()
  await expect(nested.getByText(/^(Vitrines|Idées)$/)).toHaveText(['Vitrines', 'Idées'])
  // The same goal as before, but now for an entry that does get a new place in its own list:
  // between “Ressources humaines” and “Produits”.
  await drag('Vie des magasins', 'Formation')
  await expect(nested.getByText('Ressources humaines, Vie des magasins, Produits')).toBeVisible()

  // Brings the lower end of the list to the lower edge of the window, where the pointer is going
  // to be held.
  await page.getByRole('region', { name: 'Longue liste' }).evaluate((area) => area.scrollIntoView({ block: 'end' }))
  await handle('Étape 1').hover()
  await page.mouse.down()
  // The pointer stops 10 px above the edge and stays pressed. The next check waits meanwhile, so
  // “Étape 20” can come into sight only if the list keeps scrolling without further movement.
  // Letting go earlier would end the drag.
  await page.mouse.move(400, desktop.height - 10, { steps: 8 })
  await expect(handle('Étape 20')).toBeInViewport()
  await page.mouse.up()
})

test('writes a text with the keyboard from its first letter on, mentions a colleague and sends', async ({ page }) => {
  const { keyboard } = page
  await open(page, 'controls/richText/RichText')
  const comment = page.getByRole('textbox', { name: 'Commentaire' })
  // Unlike `openComment`, this doesn't wait for the editor: the first letters may arrive before it
  // does and must not be lost.
  await comment.focus()
  await keyboard.type('Merci @e')
  await page.getByRole('option', { name: 'Karim Benali' }).waitFor()
  await keyboard.press('Escape')
  await expect(page.getByRole('option')).toHaveCount(0)
  await expect(comment).toBeFocused()
  await keyboard.type('t @')
  await keyboard.type('eli')
  await expect(page.getByRole('option')).toHaveText([/Marc Élie/])
  await keyboard.press('Enter')
  // Backspace right after the choice must leave the mention whole: the text compared below still
  // has it, followed by a single space.
  await keyboard.press('Backspace')
  await keyboard.type(' ')
  // Chosen before the next letter, too, a look can be seen, and taken back.
  const bold = page.locator('.field', { has: comment }).getByRole('button', { name: 'Gras' })
  await keyboard.press('Control+b')
  await expect(bold).toHaveAttribute('aria-pressed', 'true')
  await bold.click()
  await expect(bold).toHaveAttribute('aria-pressed', 'false')
  await bold.click()
  await keyboard.type('bravo @nad')
  await page.getByRole('option', { name: 'Nadia Roussel' }).waitFor()
  await keyboard.press('Enter')
  await keyboard.type(' aussi')
  // Bold is on again after three changes, and it outlasts the mention of Nadia Roussel, which
  // stands between the two bold words without being bold itself.
  await expect(comment.locator('strong')).toHaveText(['bravo', 'aussi'])
  // U+FEFF takes up no width, so readers don't see it, but an exact comparison would fail on it.
  const text = await comment.evaluate((box) => box.textContent.replaceAll('\uFEFF', ''))
  expect(text).toBe('Merci @et @Marc Élie bravo @Nadia Roussel aussi')
  await expect(comment.locator('.mention[data-id="4"]')).toHaveText(/@Marc Élie/)

  // From an empty line, nothing is sent.
  await keyboard.press('Enter')
  await keyboard.press('Control+Enter')
  await expect(page.getByText('0 envoyé(s)')).toBeVisible()
  await keyboard.press('Backspace')
  await keyboard.press('Control+Enter')
  await expect(page.getByText('1 envoyé(s)')).toBeVisible()
  // Sending empties the field and leaves the focus in it, so that the next comment can follow at
  // once.
  await expect(comment).toHaveText('')
  await expect(comment).toBeFocused()
})

/**
 * Writes entries the way `read` in the next test gives them: `list('a', 'b')` makes `[a]` and
 * `[b]`.
 */
const list = (...entries: string[]) => entries.map((entry) => `[${entry}]`)

test('begins a list where readers see the sign that was typed, and leaves dates and notes as they are', async ({
  page,
}) => {
  const { keyboard } = page
  const comment = await openComment(page)
  // Turns the lines into plain strings: an entry of a list stands in brackets, with its number in
  // front where the list doesn't count from its usual start. “2. Appeler” after a paragraph is
  // read as `[2. Appeler]`, while a paragraph is read as its bare text.
  const read = () =>
    comment.evaluate((editor) =>
      [...editor.querySelectorAll('p, li')].map((line) => {
        const { textContent, dataset } = line as HTMLElement
        return dataset.list ? `[${dataset.countsFrom ? `${dataset.countsFrom}. ` : ''}${textContent}]` : textContent
      }),
    )
  // The second Backspace is for an empty line that is still an entry of a list: without it, the
  // next case could begin inside that list.
  async function empty() {
    await comment.focus()
    for (const key of ['Control+a', 'Backspace', 'Backspace']) await keyboard.press(key)
  }
  // Enter is pressed between the typed lines. An empty one is Enter on an empty entry, which ends
  // the list and leaves no line of its own. So “1. a”, “b”, “”, “3. c” gives three entries, as 3
  // goes on from the two before, whereas “1. d” after them stays text. Dates like “24. décembre”
  // begin no list either, nor does a star once “12 €*” has used it for a note.
  const cases: [typed: string[], read: string[]][] = [
    [
      ['1. Couper', '', 'Attendre', '2. Appeler'],
      [...list('Couper'), 'Attendre', ...list('2. Appeler')],
    ],
    [
      ['24. décembre', '01. Mars', '[x] fait'],
      ['24. décembre', '01. Mars', '[x] fait'],
    ],
    [
      ['1. a', 'b', '', '3. c', '', '1. d'],
      [...list('a', 'b', 'c'), '1. d'],
    ],
    [
      ['12 €*', '* hors taxes', '- a'],
      ['12 €*', '* hors taxes', ...list('a')],
    ],
  ]
  for (const [typed, lines] of cases) {
    await empty()
    for (const [index, line] of typed.entries()) {
      if (index) await keyboard.press('Enter')
      await keyboard.type(line)
    }
    expect(await read()).toEqual(lines)
  }
  // Backspace gives back what was typed, for phones have no Ctrl+Z.
  await empty()
  await keyboard.type('- ')
  await keyboard.press('Backspace')
  await keyboard.type('5 °C')
  expect(await read()).toEqual(['- 5 °C'])
})

test('moves entries with Tab as far as readers see it, then leads on, and goes on in the look of the line before', async ({
  page,
}) => {
  const { keyboard } = page
  const comment = await openComment(page)
  await keyboard.press('Control+b')
  // The empty third entry ends the list, so “Merci” becomes a paragraph. Bold was chosen once,
  // before the first word, and must last through each Enter and out of the list.
  for (const words of ['- Café', 'Thé', '']) {
    await keyboard.type(words)
    await keyboard.press('Enter')
  }
  await keyboard.type('Merci')
  await expect(comment.locator('strong')).toHaveText(['Café', 'Thé', 'Merci'])
  await comment.getByText('Thé').click()
  // At the start of “Thé”, the first Tab moves it one level below “Café”. It can go no deeper, so
  // the second Tab leaves the field. Shift+Tab does the same the other way round. Were the key
  // always kept, nobody could leave the field by keyboard.
  for (const key of ['Home', 'Tab']) await keyboard.press(key)
  await expect(comment.locator('li.ql-indent-1')).toHaveText('Thé')
  await keyboard.press('Tab')
  await expect(comment).not.toBeFocused()
  await comment.getByText('Thé').click()
  for (const key of ['Home', 'Shift+Tab']) await keyboard.press(key)
  await expect(comment.locator('li.ql-indent-1')).toHaveCount(0)
  await keyboard.press('Shift+Tab')
  await expect(comment).not.toBeFocused()
  // A line of its own within an entry isn't another one.
  await comment.getByText('Thé').click()
  for (const key of ['End', 'Shift+Enter']) await keyboard.press(key)
  await keyboard.type('vert')
  await expect(comment.locator('li')).toHaveText(['Café', /Thé.*vert/])

  // A phone puts each word together, ends it with the key that begins the next line, and may delete without any.
  for (const key of ['Control+a', 'Delete', 'Backspace', 'Control+b']) await keyboard.press(key)
  // Playwright's own keyboard can't put a word together bit by bit, so this speaks the DevTools
  // protocol, which only Chromium offers.
  const phoneKeys = await page.context().newCDPSession(page)
  // Sends first one letter, then the whole word, as text still being composed, and then settles
  // it. For “Pain” that is “P”, “Pain” and the insertion of “Pain”, with the cursor at the end
  // each time.
  async function compose(word: string) {
    for (const end of [1, word.length])
      await phoneKeys.send('Input.imeSetComposition', {
        text: word.slice(0, end),
        selectionStart: end,
        selectionEnd: end,
      })
    await phoneKeys.send('Input.insertText', { text: word })
  }
  const words = ['Pain', 'Lait', 'Miel', 'Riz', 'Sel']
  for (const word of words) {
    await compose(word)
    await keyboard.press('Enter')
  }
  await keyboard.type('- Thé')
  await keyboard.press('Shift+Enter')
  for (const word of ['vert', 'frais']) {
    await compose(word)
    await keyboard.type(' ')
  }
  await keyboard.press('Enter')
  // Code 229 with the key “Unidentified” is what browsers report while an input method handles the
  // key. The named command still does the work, so the editor can't tell from the key what is
  // about to happen.
  const command = (name: string) =>
    phoneKeys.send('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      key: 'Unidentified',
      windowsVirtualKeyCode: 229,
      commands: [name],
    })
  // Enter has just begun an empty entry. Deleting there must end the list, so that “Merci” is a
  // paragraph and “Thé” with its second line remains the only entry.
  await command('DeleteBackward')
  await compose('Merci')
  await expect(comment.locator('li')).toHaveText(/^Thé\s*vert frais\s*$/)
  await expect(comment.locator('p')).toHaveText([...words, 'Merci'])
  // So does dictation end a line. Programs that write for somebody tell nothing at all.
  await command('InsertLineBreak')
  await keyboard.type('Ana')
  await page.evaluate(() => document.execCommand('insertLineBreak'))
  await keyboard.type('Luc')
  await expect(comment.locator('p')).toHaveText([...words, 'Merci', 'Ana', 'Luc'])
})

test('writes in place of selected words, also where a look was chosen before they were selected', async ({ page }) => {
  const { keyboard } = page
  const comment = await openComment(page)
  await keyboard.type('Bonne journée')
  await keyboard.press('Enter')
  await keyboard.type('Merci')
  await comment.getByText('Bonne journée').click()
  // Bold is chosen behind the “B” with nothing selected, and only then is the “o” selected. “ou”
  // must replace just that letter: “Bonne” becomes “Bounne”.
  for (const key of ['Home', 'ArrowRight', 'Control+b', 'Shift+ArrowRight']) await keyboard.press(key)
  await keyboard.type('ou')
  await expect(comment.locator('p')).toHaveText(['Bounne journée', 'Merci'])
  // Now the whole line is selected, backwards from its end. The line below must remain.
  for (const key of ['End', 'Control+b', 'Shift+Home']) await keyboard.press(key)
  await keyboard.type('Salut')
  await expect(comment.locator('p')).toHaveText(['Salut', 'Merci'])
})

test('mends a link and writes other words into it', async ({ page }) => {
  const { keyboard } = page
  const comment = await openComment(page)
  // Hands the HTML over in an event made by hand, so the clipboard of the machine plays no part.
  // The browser pastes nothing for such an event: what appears comes from the editor's own
  // handling.
  const paste = (html: string) =>
    comment.evaluate((editor, text) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/html', text)
      editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    }, html)
  await paste('Voir <a href="https://orival.test/plan">la page</a>')
  const link = comment.getByRole('link')
  await expect(link).toHaveText('la page')
  await keyboard.press('End')
  // Two letters off “la page” leave “la pa”. Of “rc, merci”, the letters belong to the link and
  // the comma ends it, hence “la parc”.
  await keyboard.press('Backspace')
  await keyboard.press('Backspace')
  await keyboard.type('rc, merci')
  await expect(link).toHaveText('la parc')
  // The double click selects the word “parc” within the link. What replaces it stays in the link
  // up to the full stop, and “. Et” follows outside.
  await link.dblclick({ position: { x: 30, y: 8 } })
  await keyboard.type('mare du haut. Et')
  await expect(link).toHaveText('la mare du haut')
  await expect(comment).toHaveText('Voir la mare du haut. Et, merci')
  await keyboard.press('Home')
  // Five steps pass “Voir ” and stop before the link. Its first letter is deleted and typed anew
  // there, and the new one must still belong to the link.
  for (let count = 5; count; count--) await keyboard.press('ArrowRight')
  await keyboard.press('Delete')
  await keyboard.type('L')
  await expect(link).toHaveText('La mare du haut')

  // An address in its own words: whoever corrects those means another one.
  await keyboard.press('Control+a')
  await paste('<a href="https://orival.test/2025">https://orival.test/2025</a>')
  await keyboard.type(' et')
  await expect(link).toHaveText('https://orival.test/2025')
  // Takes away “ et” and the final 5. With the 6 the text reads 2026, so a link still leading to
  // 2025 would deceive readers.
  for (let count = 4; count; count--) await keyboard.press('Backspace')
  await keyboard.type('6')
  await expect(comment).toHaveText('https://orival.test/2026')
  await expect(link).toHaveCount(0)
})

test('asks again for an address that nobody could open', async ({ page }) => {
  await open(page, 'controls/richText/RichText')
  const comment = page.getByRole('textbox', { name: 'Commentaire' })
  await comment.fill('Plan')
  await page.keyboard.press('Control+a')
  await page.getByRole('region', { name: 'Commentaire' }).getByRole('button', { name: 'Lien' }).click()
  const address = page.getByPlaceholder('https://')
  await address.fill('S:\\Commun\\plan.xlsx')
  await address.press('Enter')
  await expect(page.getByText('Cette adresse ne peut pas être ouverte')).toBeVisible()
  await expect(address).toHaveValue('S:\\Commun\\plan.xlsx')
  await address.fill('orival.test/plan')
  await address.press('Enter')
  await expect(comment.getByRole('link', { name: 'Plan' })).toHaveAttribute('href', 'https://orival.test/plan')
})

test('writes another line in place of one that three clicks select', async ({ page }) => {
  const { keyboard } = page
  await open(page, 'controls/richText/RichText')
  const article = page.getByRole('textbox', { name: 'Contenu' })
  // The text must match as a whole, or “Accueil des clients” would also find the longer line that
  // comes later. Three clicks may stretch a selection to the start of the next line, so the checks
  // below look at the neighbouring lines too.
  const select = (words: string) =>
    article.getByText(words, { exact: true }).click({ clickCount: 3, position: { x: 10, y: 8 } })
  await select('Ouverture à Nantes')
  await keyboard.type('Ouverture à Lyon')
  await expect(article.locator('h1')).toHaveText('Ouverture à Lyon')
  await select('Café')
  // Backspace empties the entry but keeps it, so that “Thé” takes the place of “Café”. Pasting a
  // whole copied line over “Visite” likewise adds no entry: there are still four.
  await keyboard.press('Backspace')
  await keyboard.type('Thé')
  await select('Accueil des clients')
  await keyboard.press('Control+c')
  await select('Visite')
  await keyboard.press('Control+v')
  await keyboard.type(' !')
  await expect(article.locator('li')).toHaveText([
    'Accueil des clients',
    'Thé',
    'Accueil des clients !',
    'Inauguration',
  ])
  // Cut, a line leaves no gap.
  await select('Thé')
  await keyboard.press('Control+x')
  await expect(article.locator('li')).toHaveText(['Accueil des clients', 'Accueil des clients !', 'Inauguration'])
  // Two select a mention.
  await article.locator('.mention').dblclick()
  await keyboard.type('Marc')
  await expect(article).toContainText('Merci à Marc et à')
})

test('keeps a heading when the next line joins it, and nothing of a mention that a key deletes or replaces', async ({
  page,
}) => {
  const { keyboard } = page
  await open(page, 'controls/richText/RichText')
  const article = page.getByRole('textbox', { name: 'Contenu' })
  await article.getByText('Ouverture à Nantes').click()
  for (const key of ['End', 'Delete']) await keyboard.press(key)
  await expect(article.locator('h1')).toContainText('NantesMerci à @Karim Benali')
  await keyboard.press('Control+z')
  await expect(article.locator('h1')).toHaveText('Ouverture à Nantes')
  // Clicked near its right end, the mention goes as a whole with one Ctrl+Backspace, not just its
  // last word. After the undo, a click near its left end and a selection to the right must take it
  // whole as well.
  await article.locator('.mention').click({ position: { x: 90, y: 8 } })
  await keyboard.press('Control+Backspace')
  await expect(article.locator('.mention')).toHaveCount(0)
  await expect(article).toContainText('Merci à et à')
  await keyboard.press('Control+z')
  await article.locator('.mention').click({ position: { x: 10, y: 8 } })
  await keyboard.press('Control+Shift+ArrowRight')
  await keyboard.type('Marc')
  await expect(article).toContainText('Merci à Marc et à')
  await expect(article.locator('.mention')).toHaveCount(0)
})

test('draws selected words to another place of their text', async ({ page }) => {
  await open(page, 'controls/richText/RichText')
  const article = page.getByRole('textbox', { name: 'Contenu' })
  const entries = article.locator('li')
  // The double click selects the word and leaves the pointer on it, so the next press takes hold
  // of the selection. It is dropped to the right of “Visite”, at the end of that line. The entry
  // it left stays, empty, and one undo puts back both ends of the move.
  await entries.filter({ hasText: 'Café' }).dblclick({ position: { x: 10, y: 8 } })
  await page.mouse.down()
  await entries.filter({ hasText: 'Visite' }).hover({ position: { x: 200, y: 8 } })
  await page.mouse.up()
  await expect(entries).toHaveText(['Accueil des clients', '', 'VisiteCafé', 'Inauguration'])
  await page.keyboard.press('Control+z')
  await expect(entries).toHaveText(['Accueil des clients', 'Café', 'Visite', 'Inauguration'])
})

test('selects a table before it deletes it, and writes beside it what is typed then', async ({ page }) => {
  const { keyboard } = page
  await open(page, 'controls/richText/RichText')
  const article = page.getByRole('textbox', { name: 'Contenu' })
  const press = async (...keys: string[]) => {
    for (const key of keys) await keyboard.press(key)
  }
  // Gives each top-level block as one string: “table” for one that holds a table, otherwise its
  // text. The order of the blocks can thus be compared at once.
  const read = () =>
    article.evaluate((editor) =>
      [...editor.children].map((line) => line.querySelector('table')?.localName ?? line.textContent),
    )
  await article.getByText('À bientôt').click()
  await press('Home', 'Backspace')
  // The first Backspace below the table only selects it, which shows in the selected text. Typing
  // then must not replace the table: “Merci” lands in a line of its own behind it.
  await expect.poll(() => page.evaluate(() => getSelection()!.toString())).toContain('Visiteurs')
  await keyboard.type('Merci')
  expect((await read()).slice(-3)).toEqual(['table', 'Merci', 'À bientôt'])

  // Nothing else stands before it now.
  await press('Home', 'ArrowLeft', 'ArrowLeft', 'Control+Shift+Home', 'Delete', 'Delete')
  expect(await read()).toEqual(['table', 'Merci', 'À bientôt'])
  await article.getByText('Merci').click()
  // The table is the first block now, with no line above it to put the cursor in. Typing at the
  // very start must therefore make one.
  await press('Control+Home')
  await keyboard.type('Le mois')
  expect(await read()).toEqual(['Le mois', 'table', 'Merci', 'À bientôt'])
  await article.getByText('Visiteurs').click()
  // Out of the table upwards, then down past it to the start of the line below, as “Bien. Merci”
  // shows. Afterwards a click into the table is enough for a single Backspace to delete it.
  await press('ArrowUp', 'ArrowDown', 'ArrowDown')
  await keyboard.type('Bien. ')
  await article.getByText('Visiteurs').click()
  await press('Backspace')
  expect(await read()).toEqual(['Le mois', 'Bien. Merci', 'À bientôt'])
})

test('selects a picture that is pressed, and takes nothing else away with it', async ({ page }) => {
  await open(page, 'controls/richText/RichText')
  const field = page.locator('.field', { has: page.getByRole('textbox', { name: 'Contenu' }) })
  const picture = field.locator('.ql-editor img')
  const { keyboard } = page
  // Two ways to do the same: mouse and keys, then a finger and `insertText`, which puts text in
  // without any key event. Code that listened for keys alone would fail the second.
  const hands = [
    { press: () => picture.click(), write: () => keyboard.type('Ici') },
    // A phone's keyboard may tell of no key.
    { press: async () => (await useFinger(page)).tap(picture), write: () => keyboard.insertText('Ici') },
  ]
  for (const { press, write } of hands) {
    await field.getByText('Une belle journée').click()
    // Waiting begins before the click and is awaited after it; the other way round, the chooser
    // could open unnoticed.
    const chooser = page.waitForEvent('filechooser')
    await field.getByRole('button', { name: 'Image' }).click()
    await (await chooser).setFiles('public/images/icon-192.png')
    // Puts the cursor elsewhere, so that it is the press on the picture that selects it and not
    // its insertion.
    await field.getByText('À bientôt').click()
    await press()
    await write()
    await expect(picture).toHaveCount(1) // whoever writes on has taken nothing away
    await press()
    await page.keyboard.press('Backspace')
    await expect(picture).toHaveCount(0)
    await expect(field.locator('.ql-editor')).toContainText(/Inauguration\s*Une belle journée\..*À bientôt$/)
  }
})

test('runs nothing that a stored text brings along, and keeps it in its place', async ({ page }) => {
  const messages: string[] = []
  // Each dialog is noted, then dismissed, since an open one would halt the page and the test with
  // it.
  page.on('dialog', (dialog) => {
    messages.push(dialog.message())
    return dialog.dismiss()
  })
  await open(page, 'display/StoredHtml')
  const sample = page.getByRole('region', { name: 'Texte hostile' })
  await expect(sample.getByText('Texte honnête')).toBeVisible()
  // Nothing tells when a script has not run. The page therefore gets time to finish before the
  // list of messages is expected to be empty.
  await settle(page)
  expect(messages).toEqual([])
  // Elements that cover the text belong to the page, not to the text.
  await page.getByRole('link', { name: 'Username' }).click()
  await expect(page.getByRole('heading', { name: 'Username' })).toBeVisible()
})

/**
 * A photo as phones store it: turned on its side, with a note on how to turn it. Red is on the left, and at the top
 * once it is turned.
 */
async function takePhoto(page: Page) {
  // What comes back from the page has to be plain data, so the bytes travel as a list of numbers.
  const bytes = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 200 })
    const surface = canvas.getContext('2d')!
    surface.fillStyle = 'blue'
    surface.fillRect(0, 0, 400, 200)
    surface.fillStyle = 'red'
    surface.fillRect(0, 0, 200, 200)
    const blob = await new Promise<Blob>((resolve) => canvas.toBlob((made) => resolve(made!), 'image/jpeg'))
    return [...new Uint8Array(await blob.arrayBuffer())]
  })
  const note = Buffer.from('ffe1002245786966000049492a0008000000010012010300010000000600000000000000', 'hex')
  // A JPEG begins with a marker of two bytes. The note has to stand right behind it, before the
  // rest of the picture.
  return Buffer.concat([Buffer.from(bytes.slice(0, 2)), note, Buffer.from(bytes.slice(2))])
}

test('cuts the middle square out of a photo, turned upright', async ({ page }) => {
  await page.goto(`/gallery.html#presentation/images/chooseFiles`)
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Choisir une image' }).click()
  const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await takePhoto(page) }
  await (await chooser).setFiles(photo)
  const image = page.getByRole('img', { name: 'Image choisie' })
  // Also waits for the cut picture to be loaded: the drawing below doesn't wait and would
  // otherwise find nothing.
  await expect(image).toHaveJSProperty('naturalWidth', 150)
  const [top, bottom] = await image.evaluate((element: HTMLImageElement) => {
    const surface = document.createElement('canvas').getContext('2d')!
    surface.drawImage(element, 0, 0)
    // Looks at one point near the top and one near the bottom, halfway across, and gives the first
    // colour channel above 200: 0 is red, 2 is blue. The margin allows for what JPEG changes.
    // Upright, the photo is 200 by 400 with red above, so its middle square is half red, half
    // blue. Left on its side, the two points would have the same colour.
    return [10, 140].map((y) => [...surface.getImageData(75, y, 1, 1).data].findIndex((part) => part > 200))
  })
  expect({ top, bottom }).toEqual({ top: 0, bottom: 2 }) // red, blue
})

test('buttons of every kind stay readable under the pointer', async ({ page }) => {
  // Colours halfway through a transition would be measured otherwise, as the check follows the
  // hover at once.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await open(page)
  await loadAxe(page)
  for (const kind of ['', 'is-primary', 'is-danger']) {
    // Only the body is replaced, so axe, loaded once before, stays at hand in `window`, and
    // nothing but this button is measured.
    await page.evaluate((name) => (document.body.innerHTML = `<button class="button ${name}">Supprimer</button>`), kind)
    await page.getByRole('button').hover()
    const faults = await page.evaluate(
      async () => (await window.axe.run(document, { runOnly: ['color-contrast'] })).violations.length,
    )
    expect(faults, kind).toBe(0)
  }
})

for (const viewport of [phone, desktop])
  test(`has no serious accessibility finding at ${viewport.width} px`, async ({ page }) => {
    await page.setViewportSize(viewport)
    await open(page)
    const links = page.getByRole('navigation', { name: 'Galerie' }).getByRole('link')
    // `evaluateAll` takes what is there without waiting. Without this line the list could be empty
    // and the test would pass without having looked at a single piece.
    await expect(links).not.toHaveCount(0)
    const pieces = await links.evaluateAll((all) => all.map((link) => (link as HTMLAnchorElement).hash))

    // The page is loaded once and only its fragment changes. The soft check notes a failing piece,
    // named by its hash, and goes on, so that one run tells of all of them.
    for (const hash of pieces) {
      await page.evaluate((address) => (location.hash = address), hash)
      await expect(page.getByRole('main').getByRole('region').first()).toBeVisible()
      // The last piece is only just leaving: check again.
      await expect
        .configure({ soft: true })
        .poll(() => findSeriousFaults(page), hash)
        .toEqual([])
    }
  })
