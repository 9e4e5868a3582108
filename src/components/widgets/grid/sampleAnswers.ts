/**
 * Supplies made-up content for widgets: a picture, and answers found by a part of the address. The
 * small records are built once and shared, so that a person, category or workspace is the same
 * wherever it turns up. "/posts/feedback" also contains "/posts/" and therefore stands before it,
 * for a search that takes the first match. The picture is encoded because the "#" of its colours
 * would otherwise start a fragment and cut the data address short.
 */
export const picture =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 120"><rect width="320" height="120" fill="#dcefe6"/><circle cx="70" cy="60" r="34" fill="#0f8a5f"/><circle cx="160" cy="70" r="26" fill="#e0a030"/><circle cx="245" cy="56" r="38" fill="#c2410c"/></svg>',
  )

const person = { id: 2, first_name: 'Yann', last_name: 'Le Goff', full_name: 'Yann Le Goff' }
/**
 * A fixed time, so that the records are the same on each run.
 */
const created_at = '2024-03-05 10:00:00'
const category = { id: 1, name: 'Nos magasins', position: 1 }
const workspace = { id: 11, name: 'Vitrines', icon_color: '#c2410c', category }
/**
 * The second post in the answers is a copy with another id; its lists and its author are the same
 * objects, so a change to one would show in both.
 */
const post = {
  id: 1,
  user: person,
  workspace,
  content: '<p>Les lanternes sont en place : venez voir la vitrine avant midi.</p>',
  created_at,
  edited_at: created_at,
  likes: [],
  comments: [],
  attachments: [],
  workspace_form_input_values: [],
}
/**
 * One tag belongs to a user, the other is an administrator's, so that both kinds can be seen.
 */
const tags = [
  { id: 1, name: 'À relire', color: '#4930FF', user: { id: 1 } },
  { id: 2, name: 'Bonnes pratiques', color: '#30D38F', admin: true, isEssential: true },
]
/**
 * The category's name is keyed by the same language as the title's `locale`, and the slug is the
 * id as text.
 */
const article = (id: number, title: string, color: string) => ({
  id,
  type: 'article',
  status: 'publish',
  category: { id: 1, name: { fr: 'Au jardin' }, color },
  user: person,
  contents: [{ locale: 'fr', title, slug: `${id}` }],
})
const campaign = (id: number, type: string, title: string) => ({
  id,
  type,
  title,
  text: '',
  status: 2,
  target: 1,
  created_at,
  owner: person,
  likes: [],
  questions: [],
})

/** What the server would say, by a part of the address. */
export const answers: [address: string, data: unknown][] = [
  [
    '/channels',
    [
      { id: 1, name: 'Équipe jardin', unread: 2, users: [person], last_message: { id: 1, created_at, user: person } },
      { id: 2, name: 'Yann Le Goff', unread: 0, users: [person], last_message: { id: 2, created_at, user: person } },
    ],
  ],
  [
    '/tree',
    { cat_1: { category, workspaces: { 1: { workspace_data: { workspace, folders: [], unread_post: [4, 5] } } } } },
  ],
  ['/posts/feedback', [{ post }]],
  ['/posts/', [{ post }, { post: { ...post, id: 2 } }]],
  [
    '/campaign/running',
    {
      campaigns: [
        campaign(1, 'survey', 'Notre salle de pause'),
        campaign(2, 'social', 'Les coulisses de la pépinière'),
      ],
    },
  ],
  [
    '/articles/publish',
    [article(1, 'Un potager sur trois mètres', '#30D38F'), article(2, 'Tailler les rosiers', '#FCBD1B')],
  ],
  [
    '/notifications',
    [{ id: 1, type: 'channel', title: 'Yann Le Goff vous a répondu', created: created_at, read: false }],
  ],
  ['/realizations', [{ id: 1, title: 'Vérifier les extincteurs', steps: [] }]],
  ['tags', tags],
  [
    '/rss/',
    {
      title: 'Jardin & Maison',
      link: 'https://example.org',
      items: [{ title: 'Terreaux sans tourbe', link: 'https://example.org/1', date: created_at }],
    },
  ],
  ['/shared/documents', [{}, { read_at: created_at }]],
]
