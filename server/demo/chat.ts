/*
 * Writes the demo conversations into the chat. For each one it creates a channel, then its
 * messages, and only then the list of members, because what a member has read is expressed as the
 * id of a message. Replies are found by the opening words of an earlier message, so the order of
 * the written lines matters. Named conversations also give a notice to everyone but their owner.
 * The people and the cover image must already exist on the server.
 */
import { pictureOf } from '../records/notices'
import { type Demo, defineDemo } from './fill'

/**
 * One message as it is written down below. In more, answers holds the opening words of the message
 * being answered, and reactions maps a person's name to an emoji. Names may be a demo account,
 * such as "employee", or a full name.
 */
type Words = [
  author: string,
  /** Minutes ago, or how many days and at what time. */
  when: number | [days: number, time: string],
  words: string,
  more?: { files?: string[]; answers?: string; reactions?: Record<string, string> },
]

interface Conversation {
  /** Empty for a conversation between two people. */
  name: string
  /**
   * The first member becomes the owner and the only administrator, so the order matters.
   */
  members: string[]
  /** Who has pinned or muted the conversation. */
  pinnedBy?: string
  /**
   * Holds one name at most, as pinnedBy does, so a conversation can't be muted by several people.
   */
  mutedBy?: string
  /**
   * The key of an existing upload, not a file to attach.
   */
  cover?: string
  /**
   * Oldest first, and never empty: each member's read position has to point to some message.
   */
  written: Words[]
}

/**
 * An answers text must match the start of an earlier message in the same conversation, down to the
 * typographic apostrophes. Rewording a message therefore means checking the replies that quote it.
 */
const conversations: Conversation[] = [
  {
    name: 'Équipe jardin Nantes',
    members: ['employee', 'manager', 'Yann Le Goff', 'Chloé Barbier', 'Mehdi Haddad', 'Louise Renaud'],
    pinnedBy: 'employee',
    cover: 'serre-1.webp',
    written: [
      [
        'Yann Le Goff',
        [-3, '08:05'],
        'Planning de la semaine : Camille en serre, Mehdi au rayon outils, Louise à l’accueil.',
      ],
      ['Mehdi Haddad', [-3, '08:12'], 'Bien reçu 👍'],
      ['employee', [-3, '08:14'], 'Parfait. J’en profite pour refaire la signalétique des semis.'],
      [
        'Chloé Barbier',
        [-3, '17:40'],
        'La table témoin est prête. Vos avis ?',
        { files: ['balcon'], reactions: { employee: '😍', 'Louise Renaud': '😍', 'Yann Le Goff': '👏' } },
      ],
      [
        'Louise Renaud',
        [-3, '17:52'],
        'Magnifique ! Deux clientes m’ont déjà demandé le prix des lanternes.',
        { answers: 'La table témoin' },
      ],
      ['Mehdi Haddad', [-1, '09:20'], 'Le tuyau de la zone B fuit encore.'],
      [
        'Mehdi Haddad',
        [-1, '09:20'],
        'J’ai mis un seau dessous, mais il faudrait appeler le technicien.',
        { files: ['fuite'] },
      ],
      [
        'Yann Le Goff',
        [-1, '09:31'],
        'Je l’appelle. Merci Mehdi !',
        { answers: 'J’ai mis un seau', reactions: { 'Mehdi Haddad': '🙏' } },
      ],
      [
        'Yann Le Goff',
        290,
        'Bonjour à tous, la livraison des plants de printemps arrive jeudi à 7 h.',
        { files: ['procedure-caisse.pdf'] },
      ],
      [
        'employee',
        250,
        'Parfait, je serai là pour la réception.',
        { reactions: { 'Yann Le Goff': '👍', 'Chloé Barbier': '👍' } },
      ],
      ['Chloé Barbier', 210, 'Je prépare les bacs de l’entrée. Quelqu’un a la clé de la réserve ?'],
      ['Yann Le Goff', 170, 'Elle est à l’accueil, demande à Louise.', { answers: 'Je prépare les bacs' }],
    ],
  },
  {
    name: '',
    members: ['employee', 'manager'],
    written: [
      [
        'manager',
        [-4, '11:05'],
        'Bonjour Camille, seriez-vous d’accord pour un portrait dans le prochain journal interne ?',
      ],
      ['employee', [-4, '11:40'], 'Avec plaisir ! Plutôt un matin, quand la serre est belle.'],
      ['manager', [-4, '11:42'], 'Mardi 9 h ?'],
      ['employee', [-4, '11:43'], '👌'],
      ['employee', 290, 'Vos photos de l’atelier compost sont en ligne ?', { files: ['compost'] }],
      ['manager', 250, 'Oui, depuis ce matin. Merci pour votre aide !'],
    ],
  },
  {
    name: 'Projet Orival 2030',
    members: ['manager', 'admin', 'Antoine Mercier', 'Hélène Vasseur', 'Karim Benali'],
    mutedBy: 'admin',
    written: [
      [
        'manager',
        [-5, '10:00'],
        'Voici la présentation pour le comité, dites-moi ce qui manque.',
        { files: ['presentation-produits.odp'] },
      ],
      ['admin', [-5, '10:25'], 'Il manque la page sur les outils. Je vous l’envoie ce soir.'],
      [
        'Antoine Mercier',
        290,
        'Le comité a validé le calendrier. On en parle lundi.',
        { reactions: { manager: '🎉', 'Karim Benali': '🎉' } },
      ],
      ['Hélène Vasseur', 250, 'Je vous envoie la synthèse des entretiens avant vendredi.'],
    ],
  },
  {
    name: '',
    members: ['employee', 'Chloé Barbier'],
    written: [
      ['Chloé Barbier', [-2, '12:10'], 'Tu manges où ?'],
      ['employee', [-2, '12:11'], 'Au jardin, il fait doux ☀️'],
      ['Chloé Barbier', [-2, '12:11'], 'J’arrive !'],
    ],
  },
  {
    name: 'Covoiturage Nantes – Lyon',
    members: ['Louise Renaud', 'employee', 'Erwan Kervella', 'Anaïs Morvan', 'Mehdi Haddad'],
    mutedBy: 'employee',
    written: [
      [
        'Louise Renaud',
        [-6, '18:02'],
        'Il me reste deux places pour la rencontre des équipes, départ à 6 h devant le magasin.',
      ],
      ['employee', [-6, '18:20'], 'J’en prends une ! J’apporte le café.'],
      ['Anaïs Morvan', [-6, '18:45'], 'Et moi l’autre. Merci Louise 🚗'],
    ],
  },
  {
    name: '',
    members: ['manager', 'admin'],
    written: [
      ['admin', [-1, '15:10'], 'Les droits du nouvel espace sont en place, tu peux publier.'],
      ['manager', [-1, '15:32'], 'Super, merci Sophie !'],
    ],
  },
]

export default defineDemo(30, ({ chat, people, notices, files }, { person, minutesAgo, at, attach }: Demo) => {
  const idOf = (name: string) => person(name).id

  for (const { name, members, pinnedBy, mutedBy, cover, written } of conversations) {
    // Turns both ways of giving a time into dates, kept at the same positions as the messages.
    const dates = written.map(([, when]) => (typeof when === 'number' ? minutesAgo(when) : at(...when)))
    const ownerId = idOf(members[0])
    // The channel starts without members or cover. Its id is needed for the messages, and the
    // messages are needed for the members.
    const { id: channelId } = chat.channels.insert({ name, cover: '', ownerId, members: [] })
    // Looks only in this channel, since another conversation could begin a message with the same
    // words.
    const find = (start: string) =>
      chat.messages.find((message) => message.channelId === channelId && message.content!.startsWith(start))
    // Messages are inserted one by one in order, so a reply can find those before it: "La table
    // témoin" leads to Chloé's message about the table. A quote that matches nothing stops the
    // filling with an error, as find then returns undefined. Only the first attached file is
    // linked to the message.
    const messages = written.map(([author, , content, { files: names, answers, reactions = {} } = {}], index) => {
      const [userId, created_at] = [idOf(author), dates[index]]
      return chat.messages.insert({
        channelId,
        userId,
        content,
        created_at,
        attachmentId: names && attach(names, { personId: userId, created_at })[0],
        answerId: answers ? find(answers)!.id : undefined,
        reactions: Object.entries(reactions).map(([reader, emoji]) => ({ userId: idOf(reader), emoji })),
      })
    })
    // Stays empty when no cover is named or the upload isn't there; the channel then keeps an
    // empty cover.
    const picture = cover && files.uploads.get(cover)
    if (picture) files.uploads.update(picture.id, { picture: true })
    chat.channels.update(channelId, {
      cover: picture ? picture.id : '',
      members: members.map((member, index) => {
        // Members are taken to have read up to their own last message. In the garden team, the
        // employee's is at position 9, so the two after it come later than the read mark. Someone
        // who hasn't written, like the manager there, gives -1, which Math.max turns into 0, the
        // first message.
        const lastRead =
          messages[
            Math.max(
              0,
              messages.findLastIndex(({ userId }) => userId === idOf(member)),
            )
          ]
        // Muting lasts 36,500 days, about a century, so in practice it doesn't run out. The read
        // date and the read id come from the same message and must agree.
        return {
          id: idOf(member),
          is_admin: !index,
          pinned: member === pinnedBy,
          mute_until_at: member === mutedBy ? at(36500, '12:00') : null,
          updated_at: lastRead.created_at,
          readId: lastRead.id,
        }
      }),
    })
    // A conversation between two people has no name and creates no notices. The owner is skipped
    // because the notice says that the owner added the reader.
    for (const member of name ? members.slice(1) : []) {
      notices.all.insert({
        personId: idOf(member),
        type: 'channel',
        title: `${people.ref(ownerId).full_name} vous a ajouté à la discussion « ${name} »`,
        image: pictureOf(people.ref(ownerId)),
        read: false,
        created: minutesAgo(290),
        channelId,
      })
    }
  }
})
