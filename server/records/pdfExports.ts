import type { Store } from '../store'

/** How posts of some workspaces become PDF files. */
interface StoredExport {
  id: number
  type: string
  workspaces_target: number[]
  workspaceId: number
  userId: number
}
export type { StoredExport }

export const pdfExportsOf = (store: Store) => store.collection<StoredExport>('pdf_exports')
