import { idsOf } from '@/services/comparedState'
import type { PdfExportConfig } from './exportPDF'

interface Config extends Pick<PdfExportConfig, 'workspaces_target'> {
  workspace?: { id: number } | null
  user?: { id: number } | null
}

/** What the deletion of a PDF export rests on: what it gathers, where it is published, and by whom. */
export const toExportState = ({ workspaces_target, workspace, user }: Config) => [
  idsOf(workspaces_target),
  idsOf(workspace ? [workspace] : []),
  idsOf(user ? [user] : []),
]
