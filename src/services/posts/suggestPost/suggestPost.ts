import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { topAmbassadorTargetShape, type TopAmbassadorTarget } from './records'

/** Suggesting one post to the owners of several workspaces. */
class TopAmbassadorService {
  createTarget(target: { name: string; workspaces: number[] }) {
    return Http.post('/top-ambassador/targets', target, { doubles: true })
  }

  getTargets() {
    return Http.get('/top-ambassador/targets', { reads: list(topAmbassadorTargetShape) })
  }

  deleteTarget({ id }: Pick<TopAmbassadorTarget, 'id'>) {
    return Http.delete(apiPath`/top-ambassador/targets/${id}`)
  }

  /** Does nothing for people who may not suggest posts. */
  openSuggestPost() {
    Modal.open('suggest_post')
  }
}

export const TopAmbassador = new TopAmbassadorService()
