import { Panel } from '@/core/modal/panel'
import { registerActions } from '@/core/navbar/actions'
import { findCollection } from '@/services/knowledge/resources/collection'
import type { SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

interface Choice {
  multiple?: boolean
  onlyImages?: boolean
}

/** Lets somebody choose files of the resources space, from the folder that the platform has named for it. */
class SelectSharedDocumentsService extends Panel<SharedResource[]> {
  /** None: there is nothing to choose from. */
  defaultHomeId: number | null = null
  multiple: boolean | null = null
  onlyImages: boolean | null = null

  /** From then on, the buttons that lead here show. */
  async init() {
    this.defaultHomeId = await findCollection()
    if (this.defaultHomeId)
      registerActions({ selectSharedDocuments: async (choice) => (await this.show(choice)) ?? [] })
  }

  hasVisualCollectionRootCategory() {
    return this.defaultHomeId !== null
  }

  /** Resolves with what was chosen; rejects when somebody changes their mind. */
  show({ multiple = false, onlyImages = false }: Choice = {}) {
    if (!this.hasVisualCollectionRootCategory()) return
    Object.assign(this, { multiple, onlyImages })
    return this.ask()
  }

  /** Nothing when they can't be had. */
  getAllCategoriesSimple() {
    return SharedDocuments.getAllCategoriesSimple().catch(() => undefined)
  }

  protected override forget() {
    Object.assign(this, { multiple: null, onlyImages: null })
  }
}

export const SelectSharedDocuments = new SelectSharedDocumentsService('select-shared-documents')
