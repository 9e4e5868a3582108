import type { Channel, Message } from '../routes/chat'
import { defineDemo } from './fill'

/** Each chat: its name ("" for two people), the members' e-mails, and who wrote what, oldest first. */
const chats: { name: string; members: string[]; written: [string, string][] }[] = [
  {
    name: 'Équipe jardin Nantes',
    members: ['employee@demo.test', 'manager@demo.test', 'yann.legoff@orival.test', 'chloe.barbier@orival.test'],
    written: [
      ['yann.legoff@orival.test', 'Bonjour à tous, la livraison des plants de printemps arrive jeudi à 7 h.'],
      ['employee@demo.test', 'Parfait, je serai là pour la réception.'],
      ['chloe.barbier@orival.test', 'Je prépare les bacs de l’entrée. Quelqu’un a la clé de la réserve ?'],
      ['yann.legoff@orival.test', 'Elle est à l’accueil, demande à Louise.'],
    ],
  },
  {
    name: '',
    members: ['employee@demo.test', 'manager@demo.test'],
    written: [
      ['employee@demo.test', 'Vos photos de l’atelier compost sont en ligne ?'],
      ['manager@demo.test', 'Oui, depuis ce matin. Merci pour votre aide !'],
    ],
  },
  {
    name: 'Projet Orival 2030',
    members: ['manager@demo.test', 'admin@demo.test', 'antoine.mercier@orival.test', 'helene.vasseur@orival.test'],
    written: [
      ['antoine.mercier@orival.test', 'Le comité a validé le calendrier. On en parle lundi.'],
      ['helene.vasseur@orival.test', 'Je vous envoie la synthèse des entretiens avant vendredi.'],
    ],
  },
]

export default defineDemo(30, ({ store, people, notices }, { person, minutesAgo }) => {
  const channels = store.collection<Channel>('channels')
  const messages = store.collection<Message>('messages')
  const idOf = (email: string) => person(email).id

  for (const { name, members, written } of chats) {
    const dates = written.map((_, index) => minutesAgo(290 - index * 40))
    const channel = channels.insert({
      name,
      cover: '',
      ownerId: idOf(members[0]),
      members: members.map((email) => {
        const lastOwn = written.findLastIndex(([author]) => author === email)
        return {
          id: idOf(email),
          is_admin: email === members[0],
          pinned: false,
          mute_until_at: null,
          updated_at: dates[Math.max(lastOwn, 0)],
        }
      }),
    })
    for (const { id } of name ? channel.members.slice(1) : []) {
      notices.all.insert({
        personId: id,
        type: 'channel',
        title: `${people.ref(channel.ownerId).full_name} vous a ajouté à la conversation « ${name} »`,
        image: people.ref(channel.ownerId).image_profile_name,
        read: false,
        created: dates[0],
        channelId: channel.id,
      })
    }
    written.forEach(([author, content], index) =>
      messages.insert({ channelId: channel.id, userId: idOf(author), content, created_at: dates[index] }),
    )
  }
})
