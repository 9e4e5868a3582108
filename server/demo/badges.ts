/*
 * Stores the badge categories with their badges, then gives people a believable history of earning
 * them. The badges must be in place before `listFor` is asked what each enabled person has
 * unlocked, since those earnings are then dated again. At the end the authors of published posts
 * are credited with points, which are dated like the posts.
 */
import type { StoredBadge } from '../records/badges'
import { defineDemo } from './fill'

type Row = [name: string, description: string, icon: string, color: string, condition: string, points: number]

const categories: [string, Row[]][] = [
  [
    'Premiers pas',
    [
      [
        'Bien visible',
        'Une photo de profil : vos collègues vous reconnaissent.',
        'camera',
        '#66B5F8',
        'picture >= 1',
        10,
      ],
      ['Première actualité', 'Vous avez publié pour la première fois.', 'pencil-1', '#6979F8', 'posts >= 1', 20],
      ['Premier mot', 'Vous avez commenté une actualité.', 'comment-text', '#00C48C', 'comments >= 1', 10],
    ],
  ],
  [
    'Au fil des jours',
    [
      ['Plume régulière', 'Cinq actualités publiées.', 'quill-write', '#206156', 'posts >= 5', 60],
      [
        'Bavard utile',
        'Vingt commentaires pour faire avancer les choses.',
        'messages-bubble-double',
        '#EF8338',
        'comments >= 20',
        50,
      ],
      ['Bon public', 'Cent « j’aime » distribués.', 'like', '#F46453', 'likes >= 100', 40],
      ['Grande plume', 'Quarante actualités publiées.', 'rocket', '#F94B36', 'posts >= 40', 150],
    ],
  ],
  [
    'Coups de chapeau',
    [
      [
        'Coup de main',
        'Offert par l’équipe du siège à qui a dépanné un autre magasin.',
        'hand-heart',
        '#FDE61A',
        '',
        80,
      ],
    ],
  ],
]

export default defineDemo(45, ({ badges, people, posts, workspaces }, { at }) => {
  for (const [position, [name, rows]] of categories.entries()) {
    const { id: categoryId } = badges.categories.insert({ name, position: position + 1 })
    for (const [row, [title, description, icon, color, condition, points]] of rows.entries()) {
      // The first word of the condition names the counter that shows progress: "posts >= 5" gives
      // "posts". Positions count from 1 within each category, while the shape alternates from one
      // category to the next.
      const badge: Omit<StoredBadge, 'id'> = {
        categoryId,
        name: title,
        description,
        icon,
        color,
        condition,
        points,
        position: row + 1,
        shape: position % 2 ? 'octagram' : 'hexagon',
        target: 0,
        progress: condition.split(' ')[0],
        routes_name: [],
        unlockable: Boolean(condition),
        enabled: true,
      }
      badges.all.insert(badge)
    }
  }
  for (const person of people.all.filter(({ enabled }) => enabled)) {
    const earned = badges.listFor(person).filter(({ unlocked }) => unlocked)
    // Earnings lie a week apart, and the latest is 7 to 13 days old, depending on the person's id.
    // With three badges, person 10 gets days -24, -17 and -10.
    for (const [position, { user_achievement_id }] of earned.entries())
      badges.earnings.update(user_achievement_id!, {
        created_at: at(7 * (position - earned.length) - (person.id % 7), '10:30'),
      })
    // One id in four wears the last badge of the list. Someone who has earned nothing keeps their
    // record as it is.
    const shown = person.id % 4 === 0 ? earned.at(-1) : undefined
    if (shown)
      people.all.update(person.id, { user_achievement: { id: shown.user_achievement_id!, achievement: shown } })
  }

  // The points that authors have earned with their posts.
  for (const post of posts.all.filter((one) => posts.isPublished(one))) {
    const { id: postId, userId, created_at } = post
    const reward = Number(posts.workspaceOf(post).rewards)
    // A reward that is missing or zero credits nothing. Points for the post's status come on top
    // of it, if that status exists.
    if (reward) badges.credit({ id: userId }, reward, { postId, created_at })
    const status = workspaces.statuses.get(post.statusId)
    if (status) badges.creditStatus(post, status)
  }
})
