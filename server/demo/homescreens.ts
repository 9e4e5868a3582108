/*
 * Stores two welcome screens, in French and English, in the collection that also holds the help
 * pages. Their flags and the missing category tell them apart from those.
 */
import type { HelpdeskArticle } from '../records/helpdesk'
import { defineDemo } from './fill'

/**
 * The keys become the language codes in `contents`. Each holds a title and then its HTML, taken
 * apart by place.
 */
const screens = [
  {
    fr: [
      'Bienvenue chez Orival',
      '<p>Ici, vous suivez la vie des magasins, vous posez vos questions et vous partagez vos idées.</p><p>Commencez par compléter votre profil : vos collègues vous trouveront plus vite.</p>',
    ],
    en: [
      'Welcome to Orival',
      '<p>Follow what happens in our shops, ask questions and share your ideas.</p><p>Start with your profile, so that colleagues can find you.</p>',
    ],
  },
  {
    fr: [
      'Nos règles de vie',
      '<ul><li>On reste courtois, même en désaccord.</li><li>On ne publie pas de photo d’un client sans son accord.</li><li>On garde pour nous ce qui est confidentiel.</li></ul>',
    ],
    en: [
      'Our house rules',
      '<ul><li>We stay polite, even when we disagree.</li><li>We publish no photo of a customer without consent.</li><li>We keep confidential matters to ourselves.</li></ul>',
    ],
  },
]

/** New colleagues read these after their first sign-in. */
export default defineDemo(40, ({ store }, { at }) => {
  const articles = store.collection<HelpdeskArticle>('helpdesk_articles')
  screens.forEach((texts, position) => {
    const contents = Object.entries(texts).map(([code, [name, content]]) => [code, { name, content, attachments: [] }])
    // The order of the screens is kept in `homescreen_position`, which is 0 for the welcome and 1
    // for the house rules. `position` stays 0 for both, as it counts pages within a category and
    // these have none.
    articles.insert({
      created_at: at(-5, '10:00'),
      position: 0,
      homescreen_position: position,
      is_homescreen: true,
      isFirstConnectionHomescreen: true,
      visibility: 'both',
      category: null,
      contents: Object.fromEntries(contents),
      target: 0,
      helpdeskArticleRead: [],
    })
  })
})
