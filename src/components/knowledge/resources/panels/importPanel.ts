/*
 * Imports a ZIP into a folder, or into a binder of it. `createPanel` sets the target and clears
 * the former import, `chooseZip` picks the file, and `sendZip` uploads it with the ids of both.
 * The results stay in the panel while its dialog is open; otherwise the page reloads and
 * `tellLeft` reports them.
 */
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { Panel } from '@/core/modal/panel'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import type { UploadedFile } from '@/services/files/uploads/records'
import { ResourceEditing, type ImportResult } from '@/services/knowledge/resources/editing'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/resources/records'

interface Options {
  categoryModel?: ResourceCategory | null
  articleModel?: ResourceArticle | null
}

/** Whoever has closed the dialog meanwhile reads which files stayed out, wherever they are. */
function tellLeft(results: ImportResult[]) {
  // Results without an error drop out here, so an empty list means that every file came in and the
  // short message is enough.
  const faults = results.flatMap(({ name, error }) => (error ? punctuate(name ?? '', ':', error) : []))
  if (!faults.length) return tell('UI_LEFT_SAVED')
  const title = t('SHARED_DOCUMENT_IMPORT_MULTIPLE_RESOURCES')
  void ask(Alert.showConfirm({ title, text: faults.join('\n'), isTyped: true }))
}

/** Brings many files in at once, out of one ZIP. */
class SharedDocumentImportResourcesService extends Panel<never> {
  categoryModel: ResourceCategory | null = null
  articleModel: ResourceArticle | null = null
  zip: UploadedFile | null = null
  results: ImportResult[] | null = null

  /** Nothing of an earlier import goes into another folder. */
  createPanel({ categoryModel, articleModel = null }: Options) {
    // A binder alone is enough to open the dialog: its own folder becomes the target. With
    // neither, the category is null and `sendZip` does nothing.
    const category = categoryModel ?? articleModel?.category ?? null
    Object.assign(this, { categoryModel: category, articleModel, zip: null, results: null })
    return this.ask()
  }

  async chooseZip() {
    const chosen = await ask(JoinDocument.createPanel({ accept: 'application/zip', allowedExtensions: ['.zip'] }))
    // A dialog closed without a choice leaves the ZIP that was chosen before.
    if (chosen?.files[0]) this.zip = chosen.files[0]
  }

  sendZip() {
    const { zip, categoryModel, articleModel } = this
    if (!zip || !categoryModel) return
    // Both are taken before the request goes out: the answer may come when the dialog is closed,
    // and has to be judged by the dialog and page from which the import began.
    const dialog = this.hold()
    const reload = whileHere(reloadState)
    return act(zip, 'import', {
      send: () => ResourceEditing.importZip(zip, categoryModel.id, articleModel?.id),
      settle: (results) => {
        // An open dialog shows the results itself, so neither the reload nor the message follows.
        if (dialog.isOpen()) return void (this.results = results)
        reload()
        tellLeft(results)
      },
      failed: 'SHARED_DOCUMENT_ERROR',
    })
  }

  postMultipleFiles(files: UploadedFile[], articleId: number) {
    return ResourceEditing.addFiles(files, articleId)
  }
}

export const SharedDocumentImportResources = new SharedDocumentImportResourcesService(
  'import_shared_document_import_resources_shared',
)
