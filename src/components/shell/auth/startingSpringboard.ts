import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Route } from '@/core/router/router'
import { opensSpringboard } from '@/core/shell/springboard'
import { Application } from '@/core/start/application'

/** Opens the springboard at the start where the platform wants it, unless somebody comes for something else. */
export function openStartingSpringboard() {
  const isStart = !Route.previous.name && !Application.isFromNotification
  if (isStart && opensSpringboard(Route.name)) later(() => Modal.open('springboard', true))
}
