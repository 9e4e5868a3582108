/*
 * Fills the demo with two sponsorship programs and weeks of recommendations, some of which become
 * leads. Programs go in first, because a recommendation takes its program from the ids they
 * return. Two helpers do the rest: recommend stores a recommendation alone, while add stores an
 * accepted one and attaches a lead with its notes. Both share one random generator and one running
 * count, so the order of the calls decides which names, ids and programs come out. The fixed
 * stories run before the random ones and therefore keep their names when the random part changes.
 */
import type { SponsorshipProgram } from '../../src/services/sponsorship/records'
import { Sponsorship, accepted, expired, open, refused } from '../records/sponsorship'
import { Chance } from './chance'
import { defineDemo } from './fill'
import { headOffice } from './organisation'

/**
 * Both email bodies start with this and end with the links below. The words in brackets are stored
 * as they stand, since nothing here replaces them.
 */
const greeting = '<p>Bonjour [prenom filleul],</p>'
const links = '<p><a href="[lien formulaire]">Voir la proposition</a></p><p><a href="[lien refus]">Non merci</a></p>'

const colors = {
  background_color: '#1f5c46',
  header_color: '#ffffff',
  background_form_color: '#ffffff',
  form_title_color: '#1f5c46',
  form_color: '#1c2333',
  form_sponsor_field_color: '#1f5c46',
  background_text: '#1f5c46',
  contact_color: '#ffffff',
  background_text_over_dl_image: '#f4efe4',
  text_color_over_dl_image: '#1c2333',
  button_form_color: '#b8460e',
  button_color_cta: '#ffffff',
}

/**
 * The template is left out of the type because it is put together at insertion from the shared
 * colours, the picture and the three words, which are the title, the subtitle and the paragraph,
 * in that order.
 */
const programs: (Omit<SponsorshipProgram, 'template'> & { words: [string, string, string]; picture: string })[] = [
  {
    label: 'Jardin clé en main',
    label_public: 'J’aménage mon jardin',
    icon: { name: 'flower', value: 'flower' },
    email_from_name: 'Les jardiniers d’Orival',
    sms_content:
      'Bonjour [prenom filleul], [prenom parrain] [nom parrain] vous recommande nos jardiniers. Découvrir : [lien formulaire] Refuser : [lien refus]',
    email_content: `${greeting}<p>[prenom parrain] [nom parrain] nous a parlé de votre jardin. [prenom conseiller] [nom conseiller] vous offre une heure de conseil et notre guide des plantations.</p>${links}`,
    options: { agency: true, vumo: true, other_agency: true },
    acceptation_delay: 24 * 14,
    words: [
      'Un jardin qui vous ressemble',
      '[prenom parrain] a pensé à vous',
      '[prenom filleul], [prenom parrain] [nom parrain] nous a parlé de votre projet.\nNous vous offrons une heure de conseil et notre guide des plantations. Ce n’est pas le moment ? [lien refus]Refusez en un clic[/lien refus].',
    ],
    picture: 'massif-1.webp',
  },
  {
    label: 'Rénovation intérieure',
    label_public: 'Je rénove mon intérieur',
    icon: { name: 'home', value: 'home' },
    email_from_name: 'L’atelier décoration d’Orival',
    sms_content:
      'Bonjour [prenom filleul], [prenom parrain] vous recommande notre atelier décoration : [lien formulaire]',
    email_content: `${greeting}<p>Sur les conseils de [prenom parrain] [nom parrain], notre atelier décoration vous propose un premier rendez-vous.</p>${links}`,
    options: { agency: true, vumo: false, other_agency: true },
    acceptation_delay: 72,
    is_acceptation_implicit: true,
    words: [
      'Chez vous, en mieux',
      'Sur les conseils de [prenom parrain]',
      'Couleurs, lumière, rangements : [prenom conseiller] [nom conseiller] vous aide à faire les bons choix.',
    ],
    picture: 'salon-1.webp',
  },
]

/**
 * One counter walks both lists, so each sponsor meets the relatives at its own index and six
 * places further. Counts 0 and 6 both give Denise Marchand, first with Élodie Marchand, then with
 * Laure Texier; from count 12 on the pairs repeat.
 */
const sponsors = ['Denise Marchand', 'Alain Prigent', 'Monique Ferré', 'Gilles Aubry', 'Yvette Colin', 'Bruno Texier']
const relatives = [
  ...['Élodie Marchand', 'Kévin Prigent', 'Sandrine Hamon', 'Maxime Aubry', 'Amélie Colin', 'Thierry Guillou'],
  ...['Laure Texier', 'Damien Rocher', 'Céline Bodin', 'Arnaud Le Bihan', 'Virginie Paquet', 'Romain Chauvet'],
]
/**
 * First names that get gender 2. A name missing here gets 1, so a woman added to either list above
 * must be added here too.
 */
const women = 'Denise Monique Yvette Élodie Sandrine Amélie Laure Céline Virginie'.split(' ')

const notes = [
  'Appelé ce matin : un balcon plein sud, à ombrager avant l’été.',
  'Rendez-vous pris au magasin samedi.\nApporter le nuancier.',
  'Devis envoyé, réponse attendue la semaine prochaine.',
]

/**
 * What sets one lead apart from the ordinary one. The defaults are in the signature of add.
 */
interface Story {
  /**
   * Whose name the recommendation is made under. It stays the same when the lead is handed to
   * someone else.
   */
  from?: string
  /** The advisor who now works on it. */
  to?: string
  /**
   * Also forces the second program, the one that has is_acceptation_implicit.
   */
  isImplicit?: boolean
  isRead?: boolean
  texts?: string[]
  callAt?: string | null
}

/** A few months of recommendations for the advisors of five shops. Camille's come first and include every status. */
export default defineDemo(42, (server, { at, minutesAgo, person }) => {
  const { settings, files } = server
  const sponsorship = new Sponsorship(server)
  const chance = new Chance(42)
  settings.setText('PALVOREN_METRICS_BY_OUS', [headOffice.id])
  settings.setText('PALVOREN_METRICS_FIRST_LEVEL_INDEX', '1')
  settings.setText('PALVOREN_METRICS_SECOND_LEVEL_INDEX', '2')

  // Attaches an upload that must already be known under hard_name. It is dated 120 days back,
  // before the oldest recommendation, which is at most 50 days old.
  const file = (hard_name: string, custom_name: string) => {
    files.attach(files.uploads.get(hard_name)!, { created_at: at(-120, '10:00') })
    return { hard_name, custom_name }
  }
  // Taking words and picture out here keeps them from being stored on the program itself. The ids
  // keep the order of the array, and recommend relies on that when it picks index 1 for implicit
  // acceptance.
  const ids = programs.map(({ words: [title, subtitle, paragraph], picture, ...program }, position) => {
    const template = {
      ...colors,
      header_landing: title,
      header_sub_title_landing: subtitle,
      paragraph,
      catch_title: 'Votre guide vous attend',
      catch_phrase: 'Vingt pages de conseils, à lire avant de commencer.',
      contact_title: 'Votre conseiller',
      rgpd_phrase: 'J’accepte d’être recontacté·e par Orival au sujet de mon projet.',
      background_image: null,
      logo: null,
      download_image: file(picture, 'Couverture du guide.webp'),
    }
    const program_file = file('guide.docx', 'Guide Orival.docx')
    return sponsorship.programs.insert({ ...program, enabled: true, position: position + 1, program_file, template }).id
  })

  // Cuts at the first space only, so 'Arnaud Le Bihan' gives 'Arnaud' and 'Le Bihan'. The name
  // must contain a space, or its first part would lose the last letter.
  const split = (name: string) => [name.slice(0, name.indexOf(' ')), name.slice(name.indexOf(' ') + 1)]
  // Padding keeps the length fixed: a draw of 4217 becomes '00004217', which makes ten digits with
  // the 06 in front.
  const digits = () => String(chance.below(1e8)).padStart(8, '0')
  let count = 0
  // Returns the stored recommendation, which add needs to attach a lead to it. Any status but open
  // gets its opening and answer dates from created_at.
  function recommend(advisor: string, created_at: string, status: number, isImplicit = false) {
    const [sponsor_firstname, sponsor_lastname] = split(sponsors[count % sponsors.length])
    const [sponsored_firstname, sponsored_lastname] = split(relatives[count % relatives.length])
    // Out of three in a row, two have an email address and the third only a phone number. The
    // count goes up here, after both names are picked, so the address below sees the new value.
    const isReached = count++ % 3 !== 2
    // NFD parts the accents from their letters, and the pattern then drops them along with spaces
    // and hyphens. Élodie Marchand at count 1 becomes 'Elodie.Marchand1', put in lower case
    // further down. The number keeps addresses distinct when a relative comes round again.
    const address = `${sponsored_firstname}.${sponsored_lastname}${count}`.normalize('NFD').replace(/[^\w.]/g, '')
    // The id is 32 hexadecimal digits drawn one at a time. An implicit acceptance skips the draw
    // for the program.
    return sponsorship.add({
      id: Array.from({ length: 32 }, () => chance.below(16).toString(16)).join(''),
      status,
      created_at,
      ...(status !== open && { opened_at: created_at, answered_at: created_at }),
      ownerId: person(advisor).id,
      programId: ids[isImplicit ? 1 : chance.below(ids.length)],
      sponsor_firstname,
      sponsor_lastname,
      sponsored_firstname,
      sponsored_lastname,
      sponsor_gender: women.includes(sponsor_firstname) ? 2 : 1,
      sponsored_gender: women.includes(sponsored_firstname) ? 2 : 1,
      sponsored_email: isReached ? `${address.toLowerCase()}@exemple.test` : '',
      sponsored_phone: isReached ? '' : `06${digits()}`,
      has_accepted_implicitly: isImplicit,
    })
  }
  const own = 'employee'
  const colleague = 'Louise Renaud'
  // The status is that of the lead; the recommendation itself is stored as accepted. Days are
  // negative for the past. The lead and its notes belong to the person in to, which falls back on
  // from and so has to come after it in the pattern.
  const add = (
    days: number,
    status: number,
    { from = own, to = from, isImplicit = false, isRead = true, texts = [], callAt = null }: Story,
  ) => {
    const created_at = at(days, '11:20')
    const client = recommend(from, created_at, accepted, isImplicit)
    const ownerId = person(to).id
    // Notes date from the day after, an hour apart: index 0 gives 10:40 and index 1 gives 11:40.
    // The hour is built from a single digit, so this holds for up to ten texts.
    const written = texts.map((content, index) => ({ content, ownerId, created_at: at(days + 1, `1${index}:40`) }))
    sponsorship.addLead(client, {
      ownerId,
      status,
      created_at,
      is_read: isRead,
      notes: written,
      re_contact_at: callAt,
    })
  }
  add(-1, 1, { isRead: false })
  add(-2, 1, { isRead: false, isImplicit: true })
  add(-9, 3, { texts: notes.slice(0, 1), callAt: at(12, '10:00') })
  add(-12, 2, { texts: notes.slice(1) })
  // One lead is handed over in each direction: this one comes to the main account, the next one
  // leaves it.
  add(-15, 2, { from: colleague, to: own })
  add(-20, 1, { to: colleague, isRead: false })
  add(-31, 5, { texts: notes.slice(2) })
  add(-40, 5, {})
  add(-44, 4, {})
  // Without an acceptance there is no lead, so these three call recommend directly.
  recommend(own, at(-30, '15:00'), refused)
  recommend(own, at(-35, '16:10'), expired)
  const waiting = recommend(own, minutesAgo(90), open)
  sponsorship.write(waiting)

  const advisors = ['Anaïs Morvan', 'Nadia Cherif', 'Émilie Vandamme', 'Jonas Weber', 'Manon Dupuy', 'Enzo Martinelli']
  // The limit is drawn again before each pass, which gives every advisor from four to eight
  // recommendations.
  for (const from of [colleague, ...advisors])
    for (let number = 0; number < 4 + chance.below(5); number++) {
      const days = -1 - chance.below(50)
      // About three in ten end without a lead. The others get a lead status from 1 to 5, and about
      // a fifth of those were accepted implicitly.
      if (chance.next() < 0.3) recommend(from, at(days, '14:00'), chance.pick([refused, expired]))
      else add(days, 1 + chance.below(5), { from, isImplicit: chance.next() < 0.2 })
    }
})
