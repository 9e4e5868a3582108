import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { isWithin, Route } from '@/core/router/router'
import { Application } from '@/core/start/application'
import { User } from '@/core/user/user'

/** Opens the springboard at the start where the platform wants it, unless somebody comes for something else. */
export function openStartingSpringboard() {
  const isStart = !Route.previous.name && !Application.isFromNotification
  if (!isStart || !User.hasRole('HAS_SPRINGBOARD_AUTO_OPEN')) return
  if (!isWithin('auth.admin.**', 'auth.chat.channel.**')) later(() => Modal.open('springboard', true))
}
