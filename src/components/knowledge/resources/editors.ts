import { shallowReactive } from 'vue'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/sharedDocuments/records'
import type { UploadedFile } from '@/services/files/uploads/records'

interface Panel<Options> {
  /** Never resolves: whoever saves hears of it by the callback, or sees the screen anew. */
  createPanel(options: Options): Promise<unknown>
}

interface SavedOptions {
  savedCallback: () => void
  /** Begins without the advanced options. */
  lightVersion: boolean
}

/** The panels in which the space is changed. They rewrite the records that they get. */
export interface Editors {
  SharedDocumentCategory: Panel<
    SavedOptions & { categoryModel?: ResourceCategory; defaultParentCategory?: ResourceCategory | null }
  >
  SharedDocumentArticle: Panel<
    SavedOptions & { articleModel?: ResourceArticle; defaultCategory?: ResourceCategory | null }
  >
  SharedDocumentResource: Panel<{ articleModel: ResourceArticle; resourceModel?: SharedResource }>
  SharedDocumentImportResources: Panel<{ articleModel: ResourceArticle }> & {
    postMultipleFiles(files: UploadedFile[], articleId: number): Promise<unknown>
  }
}

const registered = shallowReactive<Partial<Editors>>({})

/** Called by the feature that brings the panels; from then on the buttons that need them show. */
export const registerEditors = (editors: Partial<Editors>) => Object.assign(registered, editors)
export const hasEditor = (name: keyof Editors) => name in registered
export const getEditor = <Name extends keyof Editors>(name: Name) => registered[name]!
