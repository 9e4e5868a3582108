/*
 * Offers one action for a tag: it asks for a period, then downloads the posts of those days.
 * Closing the period's dialog ends it without a download.
 */
import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { Attachment } from '@/services/files/attachment/attachment'
import { Metrics } from '@/services/metrics/metrics'
import { askPeriod } from './period'

async function exportPosts(tagIds: number) {
  const period = await askPeriod(t('UI_EXPORT_POSTS'))
  if (!period) return
  // Only the days are passed on, without times: 1 to 31 March ends in 03-01 and 03-31.
  const [startDate, endDate] = [period.start, period.end].map((day) => day.format('YYYY-MM-DD'))
  Attachment.download(Metrics.forgeDownloadAllPosts({ period: 'custom', startDate, endDate, tagIds }))
}

/** What one may do with a shared tag that is read week by week. */
export const showTagOptions = ({ id }: { id: number }) =>
  Alert.showActionSheet({
    title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'),
    buttons: [{ label: t('DOWNLOAD_CSV'), callback: () => void exportPosts(id) }],
  })
