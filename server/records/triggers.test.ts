import { expect, it } from 'vitest'
import { storeAnswers } from './postAnswers'
import { isMeant, type StoredTrigger } from './triggers'

const blank = { id: 1, name: '', enabled: true, tagIds: [1], categoryIds: [], workspaceIds: [], folderIds: [] }
const answer = (inputId: number, text: string) => ({ id: inputId * 10, inputId, order: 1, text })
const post = { categoryId: 2, workspaceId: 7, folderId: null, answers: storeAnswers([answer(13, 'Plomberie')]) }
const plumbing = { id: 1, inputId: 13, value: 'Plomberie' }
const roof = { id: 2, inputId: 13, value: 'Toiture' }

it.each<[string, Partial<StoredTrigger>, boolean]>([
  ['nothing', {}, false],
  ['its category', { categoryIds: [2] }, true],
  ['its workspace or another category', { categoryIds: [9], workspaceIds: [7] }, true],
  ['another folder', { folderIds: [4] }, false],
  ['one of two answers', { answers: [roof, plumbing] }, true],
  ['its workspace and another answer', { workspaceIds: [7], answers: [roof] }, false],
  ['the same words in another field', { answers: [{ ...plumbing, inputId: 14 }] }, false],
])('a trigger that asks for %s', (_name, asked, expected) => {
  expect(isMeant({ ...blank, answers: [], ...asked }, post)).toBe(expected)
})
