/*
 * Fills the help pages of the demo, in French and English, from one nested constant. The fill
 * walks that tree from the top: `addShelf` stores a category, hands its pages to `addPage`, then
 * calls itself for the shelves within, so a category exists before anything refers to its id.
 * Nothing in the tree has an id or a position of its own: ids come from the store, positions from
 * the order in the arrays. The articles land in the same collection as the welcome screens, which
 * differ by their flags and have no category.
 */
import type { HelpdeskArticle, HelpdeskCategory } from '../records/helpdesk'
import { defineDemo } from './fill'

/**
 * Both parts are strings and are taken apart by place, so their order matters. The title is plain
 * text and also ends up inside an `alt` attribute, so it holds no double quotes; the content is
 * HTML.
 */
type Text = [name: string, content: string]
/**
 * `addPage` has to name every field that isn't a language and take it out, because whatever
 * remains counts as a language.
 */
interface Page {
  /**
   * The key itself becomes the language code in the stored `contents`, so renaming it changes the
   * data.
   */
  fr: Text
  en: Text
  /**
   * Attached once for the page; the same ids then serve both languages.
   */
  files?: string[]
  /** Shown above the text. */
  picture?: string
  /** The codes of `Audience`; everybody if missing. */
  target?: number
}
/**
 * A category with its pages. Its names are what remains once `pages` and `within` are taken out,
 * so a new field that isn't a language has to be taken out in `addShelf` too.
 */
interface Shelf {
  fr: string
  en: string
  /**
   * Missing where a shelf only groups others, as “Vie en magasin” does; it then counts as an empty
   * list.
   */
  pages?: Page[]
  /**
   * These get the id of this shelf as their `parentId`. The data goes two levels deep, but the
   * type and `addShelf` allow more.
   */
  within?: Shelf[]
}

/**
 * The order here is what gets stored: a page or shelf has its index among its siblings as its
 * position. Within “Premiers pas”, “Sur mon téléphone” gets 0 and “Mot de passe et connexion” gets
 * 1, so a new entry between them would move the second to 2.
 */
const shelves: Shelf[] = [
  {
    fr: 'Premiers pas',
    en: 'Getting started',
    pages: [
      {
        picture: 'ordinateur',
        fr: [
          'Compléter mon profil',
          '<p>Un profil complet aide vos collègues à vous trouver et à savoir qui fait quoi.</p><ol><li>Ouvrez votre menu, puis <strong>Mon profil</strong>.</li><li>Appuyez sur <strong>Editer mon profil</strong>.</li><li>Ajoutez une photo où l’on vous reconnaît, votre poste et votre magasin.</li></ol><p>Votre adresse e-mail ne s’affiche dans l’annuaire que si vous le souhaitez.</p>',
        ],
        en: [
          'Complete my profile',
          '<p>A complete profile helps colleagues to find you, and to know who does what.</p><ol><li>Open your menu, then <strong>My profile</strong>.</li><li>Press <strong>Edit my profile</strong>.</li><li>Add a photo in which people recognise you, your job and your shop.</li></ol><p>Your email address shows in the directory only if you want it to.</p>',
        ],
      },
      {
        fr: [
          'Choisir ce que je reçois',
          '<p>Vous décidez de ce qui vous est signalé, data feed par data feed.</p><ul><li>Ouvrez un data feed et choisissez <strong>Être notifié</strong> ou non.</li><li>Dans vos préférences, réglez la fréquence du résumé par e-mail.</li></ul><p>Les annonces de la direction arrivent toujours : elles sont rares.</p>',
        ],
        en: [
          'Choose what I receive',
          '<p>You decide what you hear about, data feed by data feed.</p><ul><li>Open a data feed and choose whether to be notified.</li><li>In your preferences, set how often the summary comes by email.</li></ul><p>Announcements by the management always arrive: they are rare.</p>',
        ],
      },
    ],
    within: [
      {
        fr: 'Sur mon téléphone',
        en: 'On my phone',
        pages: [
          {
            fr: [
              'Installer l’application',
              '<p>L’application est gratuite, et votre forfait n’est pas sollicité en magasin : connectez-vous au Wi-Fi <strong>Orival-Equipe</strong>.</p><ol><li>Cherchez « Orival » dans le magasin d’applications de votre téléphone.</li><li>Installez-la, puis saisissez votre matricule.</li><li>Acceptez les notifications pour ne rien manquer d’important.</li></ol>',
            ],
            en: [
              'Install the application',
              '<p>The application is free, and needs none of your data in the shop: use the Wi-Fi <strong>Orival-Equipe</strong>.</p><ol><li>Look for “Orival” in your phone’s store.</li><li>Install it, then enter your staff number.</li><li>Allow notifications, so that you miss nothing important.</li></ol>',
            ],
          },
          {
            fr: [
              'Je ne reçois pas de notifications',
              '<p>Vérifiez, dans cet ordre :</p><ol><li>les réglages du téléphone : les notifications d’Orival sont-elles autorisées ?</li><li>le mode <em>Ne pas déranger</em> ;</li><li>vos préférences dans l’application.</li></ol><p>Toujours rien ? Déconnectez-vous, puis reconnectez-vous.</p>',
            ],
            en: [
              'I get no notifications',
              '<p>Check, in this order:</p><ol><li>your phone’s settings: are notifications from Orival allowed?</li><li><em>Do not disturb</em>;</li><li>your preferences in the application.</li></ol><p>Still nothing? Sign out and in again.</p>',
            ],
          },
        ],
      },
      {
        fr: 'Mot de passe et connexion',
        en: 'Password and sign-in',
        pages: [
          {
            fr: [
              'J’ai oublié mon mot de passe',
              '<p>Sur la page de connexion, choisissez <strong>Mot de passe oublié</strong> et saisissez votre adresse. Le lien reçu par e-mail est valable une heure.</p><blockquote>Personne chez Orival ne vous demandera jamais votre mot de passe, ni au téléphone ni par message.</blockquote>',
            ],
            en: [
              'I have forgotten my password',
              '<p>On the sign-in page, choose <strong>Forgotten password</strong> and enter your address. The link that you get by email works for one hour.</p><blockquote>Nobody at Orival will ever ask for your password, neither by phone nor by message.</blockquote>',
            ],
          },
        ],
      },
    ],
  },
  {
    fr: 'Publier et échanger',
    en: 'Posting and talking',
    pages: [
      {
        picture: 'vitrine',
        fr: [
          'Publier une actualité',
          '<p>Une bonne actualité tient en trois lignes et une photo.</p><ol><li>Choisissez le data feed : c’est lui qui décide de qui vous lit.</li><li>Commencez par l’essentiel. Le détail peut venir en commentaire.</li><li>Ajoutez une photo prise à la lumière du jour.</li></ol><p>Vous pouvez aussi la programmer : elle paraîtra à l’heure dite.</p>',
        ],
        en: [
          'Publish a post',
          '<p>A good post takes three lines and a photo.</p><ol><li>Choose the data feed: it decides who reads you.</li><li>Begin with what matters. Details can follow in a comment.</li><li>Add a photo taken in daylight.</li></ol><p>You can also schedule it: it will appear at the time you set.</p>',
        ],
      },
    ],
    within: [
      {
        fr: 'Photos et documents',
        en: 'Photos and documents',
        pages: [
          {
            files: ['guide-compost.docx', 'bilan.pdf'],
            fr: [
              'Joindre des fichiers',
              '<p>Jusqu’à 500 Mo par fichier : photos, vidéos, PDF et documents de bureau. Donnez-leur un nom parlant, la recherche s’en sert.</p><p>Deux modèles à reprendre vous attendent sous cet article.</p>',
            ],
            en: [
              'Attach files',
              '<p>Up to 500 MB each: photos, videos, PDF and office documents. Give them a name that says something: the search uses it.</p><p>Below this page you find two models.</p>',
            ],
          },
          {
            fr: [
              'Photographier des clients',
              '<p>Demandez toujours, et notez l’accord par écrit. Sans accord, cadrez sur les produits ou photographiez de dos.</p><p>Pour un enfant, il faut l’accord écrit des deux parents.</p>',
            ],
            en: [
              'Photos of customers',
              '<p>Always ask, and keep the consent in writing. Without it, show the products, or people from behind.</p><p>For a child, both parents have to agree in writing.</p>',
            ],
          },
        ],
      },
      {
        fr: 'Discussions',
        en: 'Chats',
        pages: [
          {
            fr: [
              'Créer une discussion de groupe',
              '<p>Dans le chat, appuyez sur <strong>Créer une discussion</strong>, puis choisissez les personnes. Donnez-lui un nom : « Ouverture samedi » vaut mieux que « Groupe ».</p>',
            ],
            en: [
              'Start a group chat',
              '<p>In the chat, press <strong>Create a chat</strong>, then choose people. Give it a name: “Opening on Saturday” says more than “Group”.</p>',
            ],
          },
        ],
      },
    ],
  },
  {
    fr: 'Vie en magasin',
    en: 'Life in the shop',
    within: [
      {
        fr: 'Caisse',
        en: 'Till',
        pages: [
          {
            target: 1,
            picture: 'caisse',
            files: ['procedure-caisse.pdf'],
            fr: [
              'La caisse est bloquée',
              '<p>Avant d’appeler l’assistance :</p><ol><li>Annulez le ticket en cours et rouvrez la session.</li><li>Éteignez le terminal de paiement dix secondes.</li><li>Passez les clients sur la caisse voisine.</li></ol><p>L’assistance répond de 8 h à 20 h au poste <strong>4040</strong>.</p>',
            ],
            en: [
              'The till is stuck',
              '<p>Before you call for help:</p><ol><li>Cancel the receipt and open the session again.</li><li>Switch the payment terminal off for ten seconds.</li><li>Send customers to the next till.</li></ol><p>The help line answers from 8 am to 8 pm on <strong>4040</strong>.</p>',
            ],
          },
        ],
      },
      {
        fr: 'Sécurité',
        en: 'Safety',
        pages: [
          {
            files: ['fiche-securite.docx'],
            fr: [
              'Que faire en cas d’accident',
              '<p><strong>Protéger, alerter, secourir</strong>, dans cet ordre. Les secours se joignent au 112, puis prévenez votre responsable.</p><p>La fiche à afficher en salle de pause est jointe.</p>',
            ],
            en: [
              'What to do after an accident',
              '<p><strong>Protect, alert, help</strong>, in this order. Call 112, then tell your manager.</p><p>The sheet for the break room is attached.</p>',
            ],
          },
        ],
      },
      {
        fr: 'Planning et congés',
        en: 'Rota and leave',
        pages: [
          {
            target: 1,
            fr: [
              'Échanger une journée',
              '<p>Mettez-vous d’accord avec un ou une collègue du même rayon, puis prévenez votre responsable au plus tard trois jours avant.</p>',
            ],
            en: [
              'Swap a day',
              '<p>Agree with a colleague from the same department, then tell your manager at least three days ahead.</p>',
            ],
          },
        ],
      },
      {
        fr: 'Livraisons',
        en: 'Deliveries',
        pages: [
          {
            target: 1,
            picture: 'camion',
            fr: [
              'Refuser un colis abîmé',
              '<p>Photographiez le colis <em>avant</em> de l’ouvrir, écrivez vos réserves sur le bon du transporteur et gardez-en le double.</p>',
            ],
            en: [
              'Refuse a damaged parcel',
              '<p>Take a photo <em>before</em> you open it, write what is wrong on the carrier’s note and keep the copy.</p>',
            ],
          },
        ],
      },
    ],
  },
  {
    fr: 'Partenaires',
    en: 'Partners',
    pages: [
      {
        target: 2,
        fr: [
          'Ce que voient les partenaires',
          '<p>Vous lisez les data feeds ouverts aux partenaires et participez à leurs échanges. Les noms de famille de nos équipes sont abrégés : c’est voulu.</p>',
        ],
        en: [
          'What partners see',
          '<p>You read the data feeds that are open to partners, and take part in them. Last names of our staff are shortened on purpose.</p>',
        ],
      },
    ],
  },
]

/** The help pages. */
export default defineDemo(40, ({ store }, { at, attach, person }) => {
  // Numbers link the records: an article holds the id of its category, and a category that of its
  // parent, or null at the top.
  const categories = store.collection<HelpdeskCategory>('helpdesk_categories')
  const articles = store.collection<HelpdeskArticle>('helpdesk_articles')
  // One owner and one date for all files and articles. `person` throws if there is no such
  // account, so this has to run after the people, which have a lower order.
  const owner = { personId: person('admin').id, created_at: at(-60, '10:00') }

  // Stores one page as a single article that holds all its languages. A page without `target` is
  // stored with 0. `texts` is the rest of the page, here `fr` and `en`.
  function addPage({ files = [], picture, target = 0, ...texts }: Page, position: number, category: number) {
    // This stays outside the loop over the languages; inside it, each file would be attached
    // twice.
    const attachments = attach(files, owner)
    // `attach` takes a list and returns one, hence the brackets on both sides. Without a picture,
    // the empty list leaves `pictureId` undefined, which `drawn` and `pictureIds` test for.
    const [pictureId] = picture ? attach([picture], owner) : []
    // Gives the paragraph that goes before the text, or an empty string, which leaves the content
    // as it is. It takes the name because the `alt` text depends on the language: the same picture
    // is “La caisse est bloquée” in one and “The till is stuck” in the other.
    const drawn = (name: string) =>
      pictureId
        ? `<p><img src="/api/download/attachments/${pictureId}/internal.json?isFull=true" alt="${name}"></p>`
        : ''
    // Makes pairs of a language code and its content, which `Object.fromEntries` turns into an
    // object below: `fr` with “La caisse est bloquée”, then `en` with “The till is stuck”. The id
    // of the picture goes into `pictureIds` and not into `attachments`, which keeps it apart from
    // the files of the page.
    const contents = Object.entries(texts).map(([code, [name, content]]) => [
      code,
      { name, content: drawn(name) + content, attachments, pictureIds: pictureId ? [pictureId] : [] },
    ])
    // `position` counts within one category, so many articles share the value 0. The home screen
    // fields mark this as an ordinary help page, whereas homescreens.ts sets them for its own
    // articles in this collection.
    articles.insert({
      created_at: owner.created_at,
      position,
      category,
      target,
      contents: Object.fromEntries(contents),
      is_homescreen: false,
      homescreen_position: 0,
      isFirstConnectionHomescreen: false,
      visibility: 'both',
      helpdeskArticleRead: [],
    })
  }

  // Stores a shelf and all that it holds. `parentId` stays null for the shelves at the top. The
  // rest of the shelf is stored as its name, such as `{ fr: 'Caisse', en: 'Till' }`.
  function addShelf({ pages = [], within = [], ...name }: Shelf, position: number, parentId: number | null = null) {
    // This has to come first: the pages need the new id as their category, and the inner shelves
    // need it as their parent.
    const { id } = categories.insert({ name, position, parentId })
    pages.forEach((page, index) => addPage(page, index, id))
    // Pages and inner shelves are counted separately, so the first page of “Premiers pas” and its
    // first inner shelf both have position 0. The recursion ends where `within` is missing, as the
    // empty default leaves nothing to visit.
    within.forEach((shelf, index) => addShelf(shelf, index, id))
  }
  // `addShelf` can't be passed to `forEach` directly: the array would arrive as the third argument
  // and be taken for `parentId`.
  shelves.forEach((shelf, position) => addShelf(shelf, position))
})
