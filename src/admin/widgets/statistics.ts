/*
 * Fetches how often a widget was pressed and shows it in a modal. showWidgetClicks first stores
 * the answer with the widget's name in the shared reactive Statistics object and then opens the
 * modal, so that widgetHistory is filled by the time it opens.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { whileHere } from '@/core/router/currentPage'
import { act } from '@/services/actions'
import type { BaseWidgets } from '@/services/widgets/settings/baseWidgets'
import type { WidgetConfig, WidgetHistoryStats } from '@/services/widgets/settings/records'

/** The kinds that people press. */
export const countedKinds = ['action', 'shortcut', 'shortcuts', 'search', 'tags', 'tree']
/**
 * A widget without an id gives false, whatever its kind.
 */
export const hasStatistics = ({ id, type }: WidgetConfig) => Boolean(id) && countedKinds.includes(type)

/** How often people press a widget. */
class StatisticsService {
  readonly modalName = 'widget_history_stats'
  widgetHistory: (WidgetHistoryStats & { widgetName: string }) | null = null

  async showWidgetClicks(service: BaseWidgets, widget: WidgetConfig, widgetName: string) {
    await act(widget, 'clicks', {
      send: () => service.getwidgetHistoryStats(widget),
      settle: whileHere((clicks: WidgetHistoryStats) => {
        this.widgetHistory = { ...clicks, widgetName }
        Modal.open(this.modalName)
      }),
    })
  }
}

export const Statistics = reactive(new StatisticsService())
