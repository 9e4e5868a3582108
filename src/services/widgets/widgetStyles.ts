import type { CSSProperties } from 'vue'
import type { SpringboardConfig, WidgetConfig } from './settings/records'
import { Widgets } from './settings/widgets'

type Styled = WidgetConfig | SpringboardConfig | undefined

/** These widgets fill the whole row, up to the edges of the page. */
const fullBleed = ['tree', 'search', 'separator', 'posts', 'section-start']
const withoutBox = ['tree', 'search', 'posts', 'separator']
const widths: Record<string, string> = { 'one-third': '33.33%', 'one-half': '50%', 'two-third': '66.66%' }
const grounds = '#EFEDEF'

const read = <Value = string>(record: Styled, key: string) =>
  Widgets.getWidgetStyleValueForKey<Value>(record, key) ?? undefined
const px = (value?: number) => (value === undefined ? undefined : `${value}px`)
const numberOf = (record: Styled, key: string) => Number(read(record, key) ?? 0)

/** The style of the page around the widgets. */
export function getGridStyle(options?: SpringboardConfig): CSSProperties {
  const gutter = numberOf(options, 'gutterSize')
  return {
    background: read(options, 'bgColor'),
    margin: `0 ${-gutter / 2}px`,
    padding: `${numberOf(options, 'marginTopBottomSize')}px ${numberOf(options, 'marginLeftRightSize')}px`,
  }
}

/** The distance between the edge of the page and the widgets, without half of the gutter. */
const getInset = (options?: SpringboardConfig) =>
  numberOf(options, 'marginLeftRightSize') - numberOf(options, 'gutterSize') / 2

/** A section fills the row up to the edges, but its widgets are aligned with those outside. */
export const getSectionStyle = (options?: SpringboardConfig): CSSProperties => ({ margin: `0 ${getInset(options)}px` })

/** The size and margins of a widget in its row. */
export function getItemStyle(widget: WidgetConfig, options?: SpringboardConfig): CSSProperties {
  const gutter = numberOf(options, 'gutterSize')
  const marginBottom = ['title', 'separator'].includes(widget.type) ? '0px' : px(gutter)
  if (!fullBleed.includes(widget.type))
    return {
      width: widths[read(widget, 'size') ?? ''] ?? '100%',
      padding: `0 ${gutter / 2}px`,
      marginBottom,
      overflow: widget.type === 'missions' ? undefined : 'hidden',
    }
  const inset = getInset(options)
  return { width: `calc(100% + ${2 * inset}px)`, margin: `0 ${-inset}px ${marginBottom}`, overflow: 'hidden' }
}

export const getItemClasses = (widget: WidgetConfig) => [widget.type, read(widget, 'size')]

export const getWidgetClasses = (widget: WidgetConfig) => [...getItemClasses(widget), read(widget, 'layoutMode')]

export function getBackground(widget: WidgetConfig) {
  if (!read<boolean>(widget, 'bgGradient')) return read(widget, 'bgColor')
  const colors = `${read(widget, 'bgGradientStartColor')}, ${read(widget, 'bgGradientEndColor')}`
  return read(widget, 'bgGradientType') === 'linear'
    ? `linear-gradient(${numberOf(widget, 'bgGradientAngle')}deg, ${colors})`
    : `radial-gradient(${colors})`
}

/** The radius of the corners: the widget's own, or that of the page. */
export const getRoundSize = (widget: WidgetConfig, options?: SpringboardConfig) =>
  px(read<number>(read<boolean>(widget, 'customRoundSize') ? widget : options, 'roundSize'))

export const getPadding = (widget: WidgetConfig) =>
  ['marginTopSize', 'marginRightSize', 'marginBottomSize', 'marginLeftSize']
    .map((key) => `${numberOf(widget, key)}px`)
    .join(' ')

/** The style of a widget's box. */
export function getWidgetStyle(widget: WidgetConfig, options?: SpringboardConfig): CSSProperties {
  if (withoutBox.includes(widget.type)) return {}
  if (widget.type === 'section-start') return { background: read(widget, 'bgColor') }
  const border = numberOf(widget, 'borderSize')
  return {
    padding: getPadding(widget),
    borderRadius: getRoundSize(widget, options),
    background: getBackground(widget),
    border: border > 0 ? `${border}px solid ${read(widget, 'borderColor') ?? 'currentColor'}` : undefined,
  }
}

/** The background colour of the widget, or else of the page, or else the default. */
export const getGroundColor = (widget: WidgetConfig, options?: SpringboardConfig) =>
  [widget, options].map((each) => read(each, 'bgColor')).find((color) => color && color !== 'transparent') ?? grounds
