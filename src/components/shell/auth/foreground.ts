/*
 * Keeps the signed-in shell current while the application moves between foreground and background.
 * Going away ends the live notifications and may lock the application; coming back passes the lock
 * first, then empties caches, listens again and, on the feed, asks whether a newer post exists.
 * `changedAt` is the moment up to which the feed counts as current. It has to be called within an
 * effect scope, whose end undoes all listeners.
 */
import { onScopeDispose } from 'vue'
import { clearCaches } from '@/core/cache'
import { noteChanges } from '@/core/changes'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { loadPart } from '@/core/parts'
import { reloadState, Route } from '@/core/router/router'
import { Sockets, unixNow } from '@/core/sockets'
import { Application } from '@/core/start/application'
import { lockOrientation } from '@/core/page/behaviour'
import { Init } from '@/core/start/init'
import { catchUp, catchUpAtStart } from '@/core/stagger'
import { User } from '@/core/user/user'
import { toMoment } from '@/presentation/dates'
import { Dispatcher } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { LiveNotification } from './notificationTopics'

interface Message {
  topic: string
  notification: LiveNotification
}

const loadTopics = () => import('./notificationTopics')

/**
 * Returns the function that ends the listening. The topic is applied before it is relayed, so
 * those who hear the relay find caches and counts already changed.
 */
const listen = () =>
  Sockets.on('notification', async ({ topic, notification }: Message) => {
    const topics = await loadPart(loadTopics).catch(() => null) // the dispatch below works without them
    topics?.applyTopic(topic, notification)
    Dispatcher.relay(topic, notification)
  })

/**
 * In milliseconds, to compare with `Date.now()`; undefined if there are no posts.
 */
async function getNewestChange() {
  const [newest] = await Posts.getPosts({ page: 1, limit: 1 })
  return newest && toMoment(newest.updated_at).valueOf()
}

/** Notifications from before the live channel was there. Whoever has seen theirs meanwhile knows best. */
async function countMissed() {
  if (Init.lessXhrMode) return
  const user = User.getUserObject()
  // Remembered to notice a change during the request: if the count or the user is another by then,
  // the answer is dropped.
  const before = user?.unread_notifications
  const now = await quietly(User.readUser()).catch(() => null)
  if (!now || !user || user !== User.getUserObject() || user.unread_notifications !== before) return
  // The server may hear of that later than it answers.
  const [told, seen] = [now, user].map((each) => Number(each.last_notification_id_viewed_from_panel))
  // With 10 told and 12 seen, the server's count is out of date and isn't taken. Written as a
  // negation because a missing id gives NaN, for which every comparison is false: the count is
  // then taken.
  if (!(told < seen)) user.unread_notifications = now.unread_notifications
}

/** Live notifications while the application is in the foreground. After a pause, what was missed is loaded. */
export function useForeground() {
  let stopListening = listen()
  let changedAt = Date.now()
  let isOver = false

  async function refreshFeed() {
    const { isKeyboardOpen } = QVDevice.getDevice()
    // A reload of the screen would close the springboard.
    if (isKeyboardOpen || Application.isFromNotification || Modal.isOpen('springboard'))
      return noteChanges(['everything'])
    const newest = await quietly(getNewestChange()).catch(() => undefined)
    if (!newest) return
    // Nothing newer has come, so the feed stays and the mark moves on to now.
    if (newest <= changedAt) changedAt = Date.now()
    else {
      clearCaches()
      reloadState()
    }
  }

  function resume() {
    if (isOver) return
    if (Route.name && QVDevice.getDevice().networkState && !Modal.hasModalOpened()) {
      clearCaches()
      noteChanges(['feeds'])
      if (Route.name === 'auth.posts.feed') refreshFeed()
    }
    // From here on the steps also run offline or behind a dialog, because leaving has ended the
    // listening in any case.
    Sockets.lastChangeTS = unixNow()
    // Also ends a listener that is still there if the application becomes active without having
    // left; otherwise each notification would arrive twice.
    stopListening()
    stopListening = listen()
    QVDevice.configureKeyboard()
  }

  async function comeBack() {
    if (Init.isLocked()) {
      // While a check is running or after one has failed, a further activation doesn't ask again.
      if (Init.touchOrFaceIdHasFailed || Init.touchOrFaceIdChecking || !(await Init.checkOwner())) return
    }
    later(resume)
  }

  async function leave() {
    stopListening()
    QVDevice.unconfigureKeyboard()
    changedAt = Date.now()
    // Only an owner already recognised is locked out; the two other flags are cleared so that the
    // next return can ask anew.
    if (Config.enable_touch_or_face_id && Application.touchOrFaceIdOK)
      later(() => {
        Application.touchOrFaceIdOK = false
        Init.touchOrFaceIdHasFailed = false
        Init.touchOrFaceIdChecking = false
      })
    if (!Config.authorize_orientation_rotation && (await Phone.getOrientation()) === 'landscape')
      Phone.lockOrientation('portrait')
  }

  const stopFollowing = Broadcast.addListener('device:app:onstatechange', ({ isActive }) => {
    lockOrientation()
    if (isActive) comeBack()
    else leave()
  })

  // Events are lost during a disconnection: what opens from now on is asked for, what shows follows in its turn.
  const stopClearing = Broadcast.addListener('socket:reconnected', clearCaches)
  const stopCatchingUp = catchUp(() => noteChanges(['everything']))
  const stopCounting = catchUpAtStart(countMissed)

  onScopeDispose(() => {
    // A `resume` that is already put off, or waits for the owner, would otherwise start listening
    // again after the end.
    isOver = true
    stopFollowing()
    stopClearing()
    stopCatchingUp()
    stopCounting()
    stopListening()
  })
}
