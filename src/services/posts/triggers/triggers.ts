import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { triggerShape, type Trigger } from './records'

const toNamed = (chosen: Trigger['folders']) => chosen?.map(({ id, name }) => ({ id, name }))
/** Choices show more of a data feed or a folder than a rule holds, and some servers refuse that. */
const toBody = (trigger: Trigger): Trigger => ({
  ...trigger,
  workspaces: toNamed(trigger.workspaces),
  folders: toNamed(trigger.folders),
})

/** The rules by which the server tags posts. */
class TriggersService {
  getAll() {
    return Http.get('/triggers', { reads: list(triggerShape) })
  }

  add(trigger: Trigger) {
    return Http.post<Trigger>('/triggers', toBody(trigger), { doubles: true })
  }

  put(trigger: Trigger) {
    return Http.put<Trigger>(apiPath`/triggers/${trigger.id}`, toBody(trigger))
  }

  delete({ id }: Trigger, seen?: string) {
    return Http.delete(apiPath`/triggers/${id}`, { seen })
  }
}

export const Triggers = new TriggersService()
