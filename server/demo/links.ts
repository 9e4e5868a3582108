/*
 * Holds the pages of the company's website and stores a link preview for each. `previewOf` turns a
 * page and its slug into the preview, and the fill inserts these at 22, before the posts of
 * moments.ts, which run at 32 and look them up by address.
 */
import { defineDemo } from './fill'

/** The website of the demo company. Its pages are served by this server, below /demo. */
export const companySite = 'https://www.orival.test'

interface SitePage {
  title: string
  description: string
  /**
   * The first one is the main picture of the preview, so a page needs at least one.
   */
  pictures: string[]
  /**
   * Stays out of the preview.
   */
  text: string[]
}

/**
 * The keys are the slugs in the addresses. A post with `link: 'couleurs'` looks for an address
 * that ends in `/demo/couleurs`, and is left without a link if the slug here changes.
 */
export const sitePages: Record<string, SitePage> = {
  couleurs: {
    title: 'Associer trois couleurs sans se tromper',
    description: 'Soixante, trente, dix : une règle simple, et cinq exemples à reproduire chez soi.',
    pictures: ['salon-1.webp', 'peinture-1.webp', 'chambre-2.webp'],
    text: [
      'Une couleur calme pour les grandes surfaces, une deuxième pour les meubles, et une touche vive pour le plaisir.',
      'Gardez la plus vive pour ce qui se déplace : un coussin, un vase, une lampe. Vous en changerez avec la saison.',
    ],
  },
  emploi: {
    title: 'Travailler chez Orival',
    description: 'Vente, jardin, décoration, logistique : les postes ouverts dans nos sept magasins et au siège.',
    pictures: ['equipe-2.webp', 'caisse-1.webp'],
    text: ['Envoyez-nous quelques lignes sur vous. Une réponse part sous dix jours, toujours signée par une personne.'],
  },
  charte: {
    title: 'Notre charte de l’accueil',
    description: 'Une page, six engagements, écrits par celles et ceux qui accueillent nos clients.',
    pictures: ['boutique-1.webp'],
    text: [
      'On dit bonjour à moins de trois mètres.',
      'On accompagne au lieu de montrer du doigt.',
      'Quand on ne sait pas, on le dit, et on trouve qui sait.',
    ],
  },
  barometre: {
    title: 'Le baromètre interne',
    description: 'Dix questions, quatre minutes, des réponses anonymes.',
    pictures: ['courbe-1.webp'],
    text: ['Le questionnaire s’ouvre avec le code affiché en salle de pause.'],
  },
}

/**
 * The address of the page is absolute, while those of the pictures are relative to this server.
 */
export const previewOf = (slug: string, { title, description, pictures }: SitePage) => ({
  url: `${companySite}/demo/${slug}`,
  type: 'link',
  provider: 'orival',
  code: '',
  title,
  description,
  picture_url: `/demo/pictures/${pictures[0]}`,
  pictures_url: pictures.map((name) => `/demo/pictures/${name}`),
})

export default defineDemo(22, ({ links }) => {
  for (const [slug, page] of Object.entries(sitePages)) links.all.insert(previewOf(slug, page))
})
