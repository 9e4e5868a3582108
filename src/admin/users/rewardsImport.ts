import { reactive } from 'vue'
import { ImportFaults, readFaults } from '@/components/files/fileImport/faults'
import { joinFiles } from '@/components/files/joinDocument/joinFiles'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { getSentMessage, quietly, type ErrorBody } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { t, tHtml } from '@/core/translations/translate'
import { Accounts } from '@/services/people/accounts/accounts'
import { act } from '@/services/actions'
import type { UploadedFile } from '@/services/files/uploads/records'
import { settleFiles } from '@/services/files/uploads/uploads'

/** Credits points to many people at once, from a spreadsheet. */
class RewardsImportService {
  readonly modalName = 'import_user_rewards'
  file: UploadedFile | null = null
  /** The addresses to correct. They are copied into the file one by one, long after the notice has gone. */
  unknown = ''

  open() {
    Object.assign(this, { file: null, unknown: '' })
    Modal.open(this.modalName)
  }

  cancel() {
    this.file = null
    Modal.close(this.modalName)
  }

  async chooseFile() {
    const [file] = await joinFiles()
    if (file) Object.assign(this, { file, unknown: '' })
  }

  /** Says what is wrong with the file. It stays here until somebody chooses the corrected one. */
  private async explain(failure: ErrorBody, file: UploadedFile) {
    const message = messageOf(failure)
    if (!message) {
      const isCorrected = await ask(ImportFaults.createPanel(readFaults(failure)).then(() => true))
      if (isCorrected && this.file === file) await this.chooseFile()
      return
    }
    const { data = {} } = failure.data as { data?: Record<string, string> }
    const noneUserEmails = Object.values(data).join(', ')
    if (noneUserEmails && this.file === file) this.unknown = t(message, { noneUserEmails })
    const duration = message === 'HEADERS_BAD_VALUE' ? 2000 : 3000
    Alert.showToast({ text: tHtml(message, { noneUserEmails }), duration })
  }

  async importUserRewards() {
    const { file } = this
    if (!file) return
    await act(file, 'import', {
      // The server credits the points at this very call.
      send: async () => {
        if (!(await settleFiles(file))) throw { message: 'cancel' } // they have been told why
        return quietly(Accounts.postUserRewardsImport(file, true), isExplained).catch((failure) => {
          if (isExplained(failure)) void this.explain(failure, file)
          throw failure
        })
      },
      settle: (answer) => {
        if (this.file === file) this.cancel() // else somebody has chosen another file meanwhile
        const users = Number(answer.total_user_rewards_imported) || 0
        const text = users === 1 ? t('USER_IMPORT_REWARDS_SUCCESS_SINGLE') : t('USER_IMPORT_REWARDS_SUCCESS', { users })
        Alert.showToast({ text, duration: 1500 })
      },
    })
  }
}

const messageOf = (failure: ErrorBody) => getSentMessage(failure) ?? ''
const isExplained = (failure: ErrorBody) =>
  failure.status === 400 &&
  (['HEADERS_BAD_VALUE', 'IMPORT_POINTS_BAD_EMAILS'].includes(messageOf(failure)) ||
    readFaults(failure).some(({ row }) => row))

export const RewardsImport = reactive(new RewardsImportService())
