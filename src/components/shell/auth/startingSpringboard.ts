import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { isWithin, Route } from '@/core/router/router'
import { opensSpringboard } from '@/core/shell/springboard'
import { Application } from '@/core/start/application'

/** Opens the springboard at the start where the platform wants it, unless somebody comes for something else. */
export function openStartingSpringboard() {
  const isStart = !Route.previous.name && !Application.isFromNotification
  if (!isStart || !opensSpringboard()) return
  if (!isWithin('auth.admin.**', 'auth.chat.channel.**')) later(() => Modal.open('springboard', true))
}
