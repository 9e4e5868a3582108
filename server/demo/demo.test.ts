import { expect, it, vi } from 'vitest'
import { createServer } from '../app'
import { dateText } from '../dates'

const workspaceOf = (server: Awaited<ReturnType<typeof createServer>>, postId: number) =>
  server.posts.all.get(postId)!.workspaceId

/** All that somebody can count or look for, without the words: those follow the season. */
async function describeDemo(date: string) {
  const time = new Date(date).getTime()
  const server = await createServer({ clock: () => time })
  const { posts, discussions, files, people, workspaces } = server
  const now = dateText(new Date(time))
  const [employee, manager, partner] = ['employee', 'manager', 'external'].map((name) =>
    people.byName(`${name}@demo.test`)!,
  )
  const description = {
    people: people.all.all().map(({ full_name, enabled }) => [full_name, enabled]),
    posts: posts.all
      .all()
      .map((post) => [
        post.id,
        post.workspaceId,
        post.folderId,
        post.userId,
        post.statusId,
        post.tagIds,
        post.security_level,
        post.answers.map(({ inputId }) => inputId),
        files.records(post.attachmentIds).map(({ type }) => type),
        discussions.likesOf('post', post.id).length,
        posts.reactionsOf(post).length,
        posts.readingsOf(post).length,
        discussions.comments.filter(({ kind, subjectId }) => kind === 'post' && subjectId === post.id).length,
      ]),
    folders: workspaces.folders.all(),
    feeds: [employee, manager, partner].map((person) => posts.homeFeed(person).map(({ id }) => id)),
    unread: [employee, manager, partner].map((person) => posts.unreadPosts(person).map(({ id }) => id)),
    sinceLastVisit: posts
      .homeFeed(employee, ({ updated_at }) => updated_at > posts.lastVisit(employee)!)
      .map(({ id }) => workspaceOf(server, id)),
    scheduled: posts.all.filter((post) => posts.isScheduled(post)).map(({ id }) => id),
    fromTheFuture: [
      posts.all.filter((post) => post.created_at > now && !posts.isScheduled(post)),
      discussions.comments.filter(({ created_at }) => created_at > now),
    ],
  }
  await server.close()
  return description
}

it('is the same whenever it is made', async () => {
  vi.stubEnv('TZ', 'Europe/Paris')
  const usual = await describeDemo('2026-06-10T14:00:00')
  expect(usual.fromTheFuture).toEqual([[], []])
  for (const date of [
    '2025-12-25T08:00:00',
    '2026-01-01T00:30:00', // just after midnight, in another year
    '2026-03-29T03:10:00', // an hour is missing
    '2026-10-25T01:30:00Z', // an hour comes twice
    '2028-02-29T23:55:00',
    '2026-08-03T06:00:00', // a Monday
  ]) {
    expect(await describeDemo(date), date).toEqual(usual)
  }
})
