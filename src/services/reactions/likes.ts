import { isGone, refuseAs } from '@/core/refusals'
import { getSending } from '@/core/sending/writes'
import { User } from '@/core/user/user'
import { addOnce, isActing, orStored, withdraw } from '@/services/actions'
import { choose } from '@/services/choices'
import { readStored, renewRecord } from '@/services/registry'
import { Like } from './likeRequests'
import { likeShape, type UserLike } from './records'

/** A post, comment, article or campaign. */
export interface Likeable {
  id: number
  type?: string
  likes?: UserLike[]
  alreadyLiked?: number | null
}

/** The reader's own event may come after their next choice, which shows by itself. */
export const isChosen = (item: object, name: string, userId: number) => User.isMe(userId) && isActing(item, name)

/** Adds a like after a live event. */
export function addLike(item: Likeable, sent: UserLike) {
  const like = likeShape.read(sent)
  if (like && !isChosen(item, 'like', like.user.id)) putLike(item, like)
}

export function removeLike(item: Likeable, userId: number) {
  if (!isChosen(item, 'like', userId)) dropLike(item, userId)
}

function putLike(item: Likeable, like: UserLike) {
  addPerson((item.likes ??= []), like)
  if (User.isMe(like.user.id)) item.alreadyLiked = like.id
}

function dropLike(item: Likeable, userId: number) {
  removePerson((item.likes ??= []), userId)
  if (User.isMe(userId)) item.alreadyLiked = null
}

/** The id of what has just been given, until the server tells it. */
export const untold = -1

type FindId = () => number | null | undefined | Promise<number | null | undefined>
/**
 * Some servers don't tell the id under which it is taken back: then the record does. None is left where another window has
 * taken it back already.
 */
export async function findId(given: { id: number } | null, record: object, read: FindId) {
  if (given && given.id !== untold) return given.id
  const { isKnown } = getSending()
  const isRenewed = await readStored(record)
  const id = await read()
  // A record that doesn't have it yet, or wasn't read, says nothing.
  if (id ? id === untold : isKnown || isRenewed === false) throw refuseAs('ERROR_UNEXPECTED_CAUGHT')
  return id
}

/** Takes back what was given, unless it is gone already. */
export async function takeBack(
  given: { id: number } | null,
  record: object,
  read: FindId,
  remove: (id: number) => Promise<unknown>,
) {
  const id = await findId(given, record, read)
  return id ? withdraw(remove(id)) : null
}

/**
 * Likes something, or takes the like back. The button shows it at once, the count once it is stored. What no registry keeps
 * brings `leave`, which runs when it turns out to be gone, and `readId`, which asks the server for the like.
 */
export function toggleLike(
  item: Likeable,
  add = () => Like.add(item),
  leave?: () => void,
  readId: FindId = () => item.alreadyLiked,
) {
  const user = { id: User.getUserObject()!.id }
  const { alreadyLiked } = item
  const own = item.likes?.find((like) => User.isMe(like.user.id)) ?? { id: alreadyLiked ?? untold, user }
  return choose<UserLike | null, UserLike | null>(item, 'like', {
    from: alreadyLiked ? own : null,
    to: alreadyLiked ? null : { id: untold, user },
    by: Boolean,
    show(like, isStored) {
      item.alreadyLiked = like?.id ?? null
      if (isStored && like) putLike(item, like)
      else if (isStored) dropLike(item, user.id)
    },
    send: (like, stored) =>
      like
        ? orStored(addOnce(add()), () => findId(null, item, readId))
        : takeBack(stored, item, readId, (id) => Like.delete(id)),
    settle(like, wanted) {
      if (wanted && !like?.id) void renewRecord(item)
      return wanted && { id: like?.id ?? untold, user: like?.user ?? user }
    },
    refused: (failure) => isGone(failure) && leave?.(),
  })
}

interface Entry {
  user: { id: number }
}

/** Removes a person from a list of likes or reactions. Returns whether they were in it. */
export function removePerson(entries: Entry[], userId: number) {
  const count = entries.length
  for (let index = count - 1; index >= 0; index--)
    if (Number(entries[index].user.id) === Number(userId)) entries.splice(index, 1)
  return entries.length < count
}

/** Adds a person to a list, or replaces their entry. Returns whether they are new in it. */
export function addPerson<Kind extends Entry>(entries: Kind[], entry: Kind) {
  const isNew = !removePerson(entries, entry.user.id)
  entries.push(entry)
  return isNew
}
