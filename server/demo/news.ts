/*
 * Stores one demo feed whose items are built from a fixed list of French headlines and summaries.
 * The title of each pair also serves as the item's description, and the feed and its items share
 * one link. An item's position in the list decides its date, so the list runs from newest to
 * oldest.
 */
import type { NewsFeed } from '../routes/rss'
import { defineDemo } from './fill'
import { companySite } from './links'

/**
 * Keep the newest entry first, because the position is used as the age: the first item dates from
 * 95 minutes ago, the fourth gets at(-3, '08:30'). The content may hold markup, as the first entry
 * does.
 */
const news: [title: string, content: string][] = [
  [
    'Terreaux sans tourbe : la filière s’accorde sur un calendrier',
    'Les fabricants et les enseignes ont signé un texte commun. <strong>Premiers rayons convertis dès le printemps.</strong>',
  ],
  [
    'Les rosiers anciens reviennent dans les petits jardins',
    'Les pépinières annoncent une demande en hausse pour les variétés parfumées et peu gourmandes en eau.',
  ],
  [
    'Peintures biosourcées : ce que dit la nouvelle étiquette',
    'Trois lignes suffisent désormais pour connaître l’origine des liants et les émissions après séchage.',
  ],
  [
    'Arrosage : les bons réflexes avant les restrictions',
    'Paillage, récupération de l’eau de pluie, arrosage du matin : le rappel des gestes qui comptent.',
  ],
  ['Salon du jardin : les inscriptions sont ouvertes', 'Trois journées, dont une réservée aux équipes des magasins.'],
  [
    'Bois de chauffage : les stocks sont au rendez-vous',
    'Les producteurs rassurent : la qualité du séchage est meilleure que l’an dernier.',
  ],
  [
    'Le prix des semences se stabilise',
    'Après deux années de hausse, les tarifs des grainetiers retrouvent leur calme.',
  ],
]

/** The news shown beside the feed. */
export default defineDemo(46, ({ store }, { at, minutesAgo }) => {
  store.collection<NewsFeed>('news_feeds').insert({
    url: `${companySite}/demo/filiere.rss`,
    title: 'Jardin & Maison, l’actualité de la filière',
    link: `${companySite}/demo/couleurs`,
    items: news.map(([title, content], index) => ({
      title,
      content,
      description: title,
      link: `${companySite}/demo/couleurs`,
      date: index ? at(-index, '08:30') : minutesAgo(95),
    })),
  })
})
