import type { UserRef } from '@/core/user/records'
import { Http } from '@/core/http'
import type { Workspace } from '@/services/workspaces/records'

/** Makes a PDF of posts at regular times and publishes it. */
export interface PdfExportConfig {
  id?: number
  type: string
  /** Whose posts it takes: ids in answers, workspaces when sent. */
  workspaces_target: (number | Workspace)[]
  /** Where it is published, and in whose name. */
  workspace?: Workspace | null
  user?: UserRef | null
}

type WithId = Pick<PdfExportConfig, 'id'>

class ExportPDFService {
  /** Creates it, or changes the one with its id. */
  post(configuration: PdfExportConfig) {
    return Http.post('/export/pdf', configuration)
  }

  get({ id }: WithId) {
    return Http.get<PdfExportConfig>(`/exports/pdf/${id}`)
  }

  getAll() {
    return Http.get<PdfExportConfig[]>('/exports/pdf')
  }

  delete({ id }: WithId) {
    return Http.delete(`/exports/pdf/${id}`)
  }
}

export const ExportPDF = new ExportPDFService()
