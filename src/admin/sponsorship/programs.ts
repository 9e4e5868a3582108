/*
 * Configures the administration list of sponsorship programmes, in which a row can be moved by one
 * place or edited in a form. Both row actions go through `move`, which hands the placed rows, the
 * request and the reload to `moveByOne`. The form takes its panel, fields and blank record from
 * ./programPanel, while the name of the open group is kept here.
 */
import { ref } from 'vue'
import { moveByOne } from '@/admin/fields/moveByOne'
import { keepArrow } from '@/components/ui/controls/keepArrow'
import { defineList } from '@/components/shell/list/defineList'
import type { List } from '@/components/ui/list/list'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { byPosition } from '@/services/byPosition'
import { SponsorshipClientProgram } from '@/services/sponsorship/programs'
import type { SponsorshipProgram } from '@/services/sponsorship/records'
import { createProgram, getFields, programPanel } from './programPanel'

type Program = SponsorshipProgram

/**
 * `way` doubles as the method name on SponsorshipClientProgram and follows the position number, so
 * 'up' moves a row down the screen. Rows with position 0 or none aren't counted as siblings.
 */
const move = (program: Program, way: 'up' | 'down', list: List<Program>) =>
  moveByOne(program, way, {
    list,
    siblings: list.rows.filter(({ position }) => Number(position)),
    send: () => SponsorshipClientProgram[way](program),
    load: () => keepArrow(() => list.load()),
  })

/** Which group of the form is open: it stays so for the next programme. */
const tab = ofPerson(ref<string | null>(null))

/** What clients can recommend somebody for, in the order in which it is offered. */
export default defineList<Program>({
  title: 'PALVOREN_PROGRAMS_NAME',
  load: () => SponsorshipClientProgram.getAll(),
  sort: byPosition,
  columns: () => [{ key: 'label', name: t('PALVOREN_PROGRAM_LABEL'), selector: ({ label }) => label }],
  rowActions: (program, list) => {
    // Sorted as a copy, since sort would reorder `list.rows` itself; the objects stay the same,
    // which the === comparisons below rely on.
    const sorted = [...list.rows].sort(byPosition)
    const isUnplaced = !Number(program.position)
    const isAlone = sorted.length < 2
    return [
      {
        icon: 'arrow-down-1-arrows-diagrams',
        label: 'UI_MOVE_DOWN',
        run: () => move(program, 'up', list), // counted from the first one on
        isDisabled: isAlone || (!isUnplaced && program === sorted.at(-1)),
      },
      {
        icon: 'arrow-up-1-arrows-diagrams',
        label: 'UI_MOVE_UP',
        run: () => move(program, 'down', list),
        isDisabled: isAlone || isUnplaced || program === sorted[0],
      },
    ]
  },
  edit: {
    panel: programPanel,
    title: 'UI_CONFIGURE_NEW_SPONSORSHIP_PROGRAMME',
    addLabel: 'PALVOREN_ADD_PROGRAM',
    isFullscreen: true,
    blank: createProgram,
    fields: () => getFields({ current: tab.value, 'onUpdate:current': (name: string) => (tab.value = name) }),
    reloads: true,
  },
})
