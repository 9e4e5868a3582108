/*
 * Creates shared tags, which have managers and a position, and personal tags, which belong to one
 * person. Both start from the same blank flags, and people are looked up by email, so the accounts
 * must exist first.
 */
import type { Tag } from '../records/posts'
import { defineDemo } from './fill'
import { shops } from './organisation'

const shared: Partial<Tag>[] = [
  { name: 'À savoir', color: '#FE6D03', isEssential: true },
  { name: 'Sécurité', color: '#F6513B', isEssential: true, isWeeklyListing: true },
  {
    name: 'Bonnes pratiques',
    color: '#30D38F',
    isPostsStacked: true,
    description: '<p>Ce qui a fait ses preuves en magasin.</p>',
  },
  { name: 'Magasins', color: '#28A0E3', organizationalUnits: [shops] },
]
const everybodyForSafety = ['manager@demo.test', 'thomas.lemoine@orival.test', 'yann.legoff@orival.test']
const personal: [email: string, name: string, color: string][] = [
  ['employee@demo.test', 'À relire', '#4930FF'],
  ['employee@demo.test', 'Idées pour Nantes', '#FCBD1B'],
  ['manager@demo.test', 'Pour la lettre interne', '#30CCD6'],
]

/** The demo's tags, which posts refer to by name. */
export default defineDemo(21, ({ posts, people }) => {
  const blank = { isEssential: false, isPostsStacked: false, isWeeklyListing: false }
  shared.forEach((tag, position) => {
    // The tag is spread last so that its own values win over the defaults. The position is the
    // index in the list, from 0 to 3, so moving an entry changes it.
    const members = { ...blank, admin: true, personId: null, position, description: '', ...tag } as Omit<Tag, 'id'>
    // Safety is managed by several people.
    const managers = tag.name === 'Sécurité' ? everybodyForSafety : ['manager@demo.test']
    posts.tags.insert({ ...members, managerIds: managers.map((email) => people.byName(email)!.id) })
  })
  // Here admin is false and personId names the owner, with neither managers nor a position.
  for (const [email, name, color] of personal) {
    posts.tags.insert({ ...blank, name, color, admin: false, personId: people.byName(email)!.id })
  }
})
