import { list, maybe, person, records, shape } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { apiPath, Http } from '@/core/http'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'

/** Makes a PDF of posts at regular times and publishes it. */
export interface PdfExportConfig {
  id?: number
  type?: string
  /** The workspaces whose posts are exported. The server sends ids and expects records. */
  workspaces_target: (number | Workspace)[]
  /** The workspace in which it is published, and the author. */
  workspace?: Workspace | null
  user?: UserRef | null
}

const pdfExportConfigShape = shape<PdfExportConfig>({
  workspaces_target: records,
  workspace: workspaceShape,
  user: maybe(person),
})

type WithId = Pick<PdfExportConfig, 'id'>

class ExportPDFService {
  /** Creates it, or changes the one with its id. */
  post(configuration: PdfExportConfig) {
    return Http.post('/export/pdf', configuration, { doubles: !configuration.id })
  }

  get({ id }: WithId) {
    return Http.get(apiPath`/exports/pdf/${id}`, { reads: pdfExportConfigShape })
  }

  getAll() {
    return Http.get('/exports/pdf', { reads: list(pdfExportConfigShape) })
  }

  delete({ id }: WithId, seen?: string) {
    return Http.delete(apiPath`/exports/pdf/${id}`, { seen })
  }
}

export const ExportPDF = new ExportPDFService()
