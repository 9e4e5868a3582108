/*
 * Describes how an item looks while it loads, as a tree of blocks in which lines and columns hold
 * further blocks. The small builders keep the table short, and its keys are the names that
 * `definePart` takes as `placeholder`.
 */
import type { CSSProperties } from 'vue'

export interface Block {
  kind: 'bar' | 'icon' | 'line' | 'column'
  style?: CSSProperties
  /** Laid over the style on every second item. */
  oddStyle?: CSSProperties
  blocks?: Block[]
}

/**
 * `style` comes after the width and can replace it. In `tree` the bar is 45% wide, and 80% on
 * every second item.
 */
const bar = (width: string, style?: CSSProperties, oddStyle?: CSSProperties): Block => ({
  kind: 'bar',
  style: { width, ...style },
  oddStyle,
})
const icon = (size: number, alignSelf?: string): Block => ({
  kind: 'icon',
  style: { width: `${size}px`, height: `${size}px`, alignSelf },
})
/**
 * Takes no style of its own: where `channel` needs one, it spreads the result and adds `style`.
 */
const line = (...blocks: Block[]): Block => ({ kind: 'line', blocks })
const column = (...blocks: Block[]): Block => ({ kind: 'column', blocks })

/** The blocks of one item that is still loading, by what it will be. */
export const placeholderKinds = {
  workspace: [line(icon(52), column(bar('45%'), bar('35%'))), bar('85%', { marginBlock: '5px 6px' })],
  tree: [bar('45%', {}, { width: '80%' })],
  activity: [
    line(icon(45, 'start'), column(bar('75%'), bar('55%'), bar('35%'))),
    bar('15%', { minWidth: '177px', marginLeft: 'auto' }),
  ],
  channel: [
    line(icon(50), column({ ...line(bar('50%'), bar('10%')), style: { justifyContent: 'space-between' } }, bar('80%'))),
  ],
  message: [
    bar('15%', { height: '26px', borderRadius: '15px' }),
    line(
      icon(32, 'end'),
      column(
        bar('125px', { height: '8px' }),
        bar('40%', { minWidth: '145px' }, { width: '50%', minWidth: '200px' }),
        bar('60px', { height: '8px' }),
      ),
    ),
  ],
  paragraph: [bar('90%'), bar('65%'), bar('80%'), bar('45%')],
  post: [
    line(icon(45), column(bar('75%'), bar('45%'))),
    ...['90%', '100%', '60%', '90%', '100%', '60%'].map((width) => bar(width)),
  ],
  text: [bar('75%'), bar('45%')],
  notification: [line(icon(45, 'start'), column(bar('75%'), bar('55%')))],
} satisfies Record<string, Block[]>
