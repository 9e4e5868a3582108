import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { sponsorshipProgramShape, type SponsorshipProgram } from './records'

const path = '/sponsorship/client/programs'

class SponsorshipClientProgramService {
  /** Creates it, or changes the one with its id. */
  post(program: SponsorshipProgram) {
    return Http.post('/sponsorship/client/program', { program }, { doubles: !program.id })
  }
  get({ id }: SponsorshipProgram) {
    return Http.get(apiPath`/sponsorship/client/programs/${id}`, { reads: sponsorshipProgramShape })
  }
  delete({ id }: SponsorshipProgram) {
    return Http.delete(apiPath`/sponsorship/client/programs/${id}`)
  }
  getAll() {
    return Http.get(path, { reads: list(sponsorshipProgramShape) })
  }
  getAllActive() {
    return Http.get('/sponsorship/client/active/programs', { reads: list(sponsorshipProgramShape) })
  }
  /** For recommended people, who have no account. */
  getAllPublic() {
    return Http.get('/sponsorship/public/client/programs', { reads: list(sponsorshipProgramShape) })
  }
  /** Moves it one place towards the end. */
  up({ id }: SponsorshipProgram) {
    return Http.put(apiPath`/sponsorship/client/programs/up/${id}`, undefined, { doubles: true })
  }
  /** Moves it one place towards the beginning. */
  down({ id }: SponsorshipProgram) {
    return Http.put(apiPath`/sponsorship/client/programs/down/${id}`, undefined, { doubles: true })
  }
}

export const SponsorshipClientProgram = new SponsorshipClientProgramService()
