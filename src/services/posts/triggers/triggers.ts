import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { triggerShape, type Trigger } from './records'

/** The rules by which the server tags posts. */
class TriggersService {
  getAll() {
    return Http.get('/triggers', { reads: list(triggerShape) })
  }

  add(trigger: Trigger) {
    return Http.post<Trigger>('/triggers', trigger, { doubles: true })
  }

  put(trigger: Trigger) {
    return Http.put<Trigger>(apiPath`/triggers/${trigger.id}`, trigger)
  }

  delete({ id }: Trigger, seen?: string) {
    return Http.delete(apiPath`/triggers/${id}`, { seen })
  }
}

export const Triggers = new TriggersService()
