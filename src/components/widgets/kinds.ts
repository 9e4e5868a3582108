/**
 * Widgets make up the springboard, the phone's home, and the columns beside the posts (`./grid/WidgetsOfPosition`). Who
 * has the springboard, and for whom it opens by itself: `core/shell/springboard`. Their settings are data with
 * conditions between them (`services/widgets/settings`), of which `admin/widgets` makes forms.
 */
import { h, type Component } from 'vue'
import Placeholder from '@/components/ui/display/Placeholder.vue'
import { definePart } from '@/components/ui/definePart'
import { withTexts } from '@/components/ui/withTexts'
import { loadPart } from '@/core/parts'

/**
 * The component of each kind of widget. To add a kind:
 *
 * 1. Its settings and looks stand in `services/widgets/settings/homepageFields` and `homepageStyles`.
 * 2. Draw it in `components/widgets/<Kind>Widget.vue`, where it is found by itself. If it needs more files, they share a
 *    folder that has the kind's name. Until it is there, the kind doesn't show.
 * 3. It takes `defineProps<WidgetProps>()`, and reads its settings with `useWidget(props)` (`./parts/widget`). The grid
 *    gives it its width and its box: padding, corners, ground and border. An administrator may change them while it shows:
 *    read them in computed values, and ask anew in `onSettingsChange`.
 * 4. Its pieces lie in `./parts/`: `WidgetTitle` (folds, too), `WidgetTile` (icon and title, or a picture),
 *    `WidgetSlider`. What comes from the server goes through `useContent` and `WidgetContent`, which draw loading, empty and
 *    failed in the widget's own frame. An error in a widget ends there as well.
 * 5. Show the records that the area's service holds (`Channels.all`, `Posts`, `Campaigns` …): what changes elsewhere then
 *    changes here. A widget never counts by itself, and hears only what concerns it. Places one reads show the unread counts
 *    that the tree holds.
 * 6. Before it leads to another screen, a widget closes the springboard: `Springboard.cancel()`.
 * 7. Add `<Name>Widget.gallery.vue` beside it, and a configuration to `server/demo/widgets.ts`.
 */
const files = import.meta.glob<{ default: Component }>(['./*Widget.vue', './*/*Widget.vue'])
/** "./ChatsWidget.vue" and "./rss/RssWidget.vue" */
const toKind = (path: string) =>
  path.split('/').at(-2) !== '.' ? path.split('/')[1] : path[2].toLowerCase() + path.slice(3, -'Widget.vue'.length)
const loaders = Object.entries(files).map(([path, load]) => [toKind(path), withTexts(load)] as const)

/** A box without anything in it would look like a fault. */
const placeholder = () =>
  h('div', { style: { padding: 'var(--space-4)' } }, h(Placeholder, { template: 'text', number: 2 }))

export const kinds: Record<string, Component> = Object.fromEntries(
  loaders.map(([type, load]) => [type, definePart(load, { placeholder })]),
)

/** Loads the widgets' code ahead. A widget whose code doesn't come now loads it when it is drawn. */
export const prepareKinds = (isNeeded = (_type: string) => true) =>
  Promise.allSettled(loaders.filter(([type]) => isNeeded(type)).map(([, load]) => loadPart(load)))
