import type { UserRef } from '@/core/user/records'
import { Http } from '@/core/http'
import { load } from '@/services/load'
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
  async post(configuration: PdfExportConfig) {
    return (await Http.post('/export/pdf', configuration)).data
  }

  get({ id }: WithId) {
    return load<PdfExportConfig>(`/exports/pdf/${id}`)
  }

  getAll() {
    return load<PdfExportConfig[]>('/exports/pdf')
  }

  delete({ id }: WithId) {
    return Http.delete(`/exports/pdf/${id}`)
  }
}

export const ExportPDF = new ExportPDFService()
