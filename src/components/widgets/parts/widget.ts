import { inject, ref, watch, type InjectionKey } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import { getSavedFoldedState, saveFoldedState } from '@/services/widgets/foldedWidgets'
import { getRoundSize } from '@/services/widgets/widgetStyles'
import type { KeyValue, PickedItem, SpringboardConfig, WidgetConfig } from '@/services/widgets/settings/records'
import { Widgets } from '@/services/widgets/settings/widgets'

export interface WidgetProps {
  /** With every setting of its kind. */
  widget: WidgetConfig
  /** How the page around it looks. */
  options?: SpringboardConfig
}

/**
 * Provided where widgets only show how they will look: nobody has seen there what is new to them. Returns the one that is
 * being edited.
 */
export const widgetPreview: InjectionKey<() => WidgetConfig | null> = Symbol('widget preview')

/** What every widget does with its configuration. A row of a list is read like the widget itself. */
export function useWidget(props: WidgetProps) {
  const isFolded = ref(false)

  const getFieldValueForKey = <Value = string>(key: string, row?: KeyValue[]) =>
    Widgets.getWidgetFieldValueForKey<Value>(row ? { fields: row } : props.widget, key) ?? undefined

  const getFirstFieldValueForKey = <Value = PickedItem>(key: string, row?: KeyValue[]) =>
    Widgets.getWidgetFieldFirstValueForKey<Value>(row ? { fields: row } : props.widget, key) ?? undefined

  function getStyleValueForKey<Value = string>(key: string): Value | undefined
  function getStyleValueForKey(key: string, suffix: string): string | undefined
  function getStyleValueForKey(key: string, suffix?: string) {
    const value = Widgets.getWidgetStyleValueForKey(props.widget, key) ?? undefined
    return suffix && value !== undefined ? `${value}${suffix}` : value
  }

  return {
    isFolded,
    isPreview: Boolean(inject(widgetPreview, null)),
    getFieldValueForKey,
    getFirstFieldValueForKey,
    getStyleValueForKey,

    /** Runs once an administrator has changed what the widget shows. Its title and its look don't count. */
    onSettingsChange(run: () => unknown) {
      const getSettings = () => props.widget.fields?.filter(({ key }) => key !== 'title').map(({ value }) => value)
      watch(
        () => JSON.stringify(getSettings()),
        () => run(),
      )
    },

    /** For a widget that lacks what it needs, or leads where the person may not go. */
    configurationError() {
      const title = t('UI_CONFIGURATION_PROBLEM')
      const text = t('NO_READ_ACCESS_TO_POST')
      return ask(Alert.showConfirm({ title, text, cancelButtonLabel: t('POST_DIALOG_CLOSE') }))
    },

    getSavedFoldedState: (otherwise = false) => getSavedFoldedState(props.widget, otherwise),
    setSavedFoldedState(folded: boolean) {
      isFolded.value = folded
      saveFoldedState(props.widget, folded)
    },

    getIconForKey(key: string, row?: KeyValue[]) {
      const icon = getFirstFieldValueForKey<PickedItem<string>>(key, row)?.value
      return icon && `icon-${icon}`
    },

    getRoundSize: () => getRoundSize(props.widget, props.options),

    /** Counts a click. A failure is ignored, and what nobody has configured isn't counted. */
    widgetHistoryClick() {
      if (props.widget.id) quietly(Widgets.postWidgetHistory(props.widget, 'homepage')).catch(() => {})
    },
  }
}
