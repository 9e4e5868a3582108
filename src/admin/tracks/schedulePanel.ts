/*
 * Provides the panel that loads and saves a track's slot schedule, and the fields for its start,
 * end and number of slots.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { group, number, select, type FormField } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { raiseFirst } from '@/presentation/text'
import type { SlotSchedule } from '@/services/slots/records'
import { getDayKey, weekDays } from '@/services/slots/weekDays'
import { SlotConfig } from '@/services/slots/slotConfig'

type ScheduleForm = Partial<SlotSchedule>

export const schedulePanel = new EditPanel<ScheduleForm, SlotSchedule>({
  name: 'add_slot_config',
  // Needs the track along with the id, as schedules are fetched per track; the `!` checks nothing
  // when this runs.
  load: async ({ id, track }) =>
    (await SlotConfig.getAllByTrack(track!.id)).find((schedule) => Number(schedule.id) === Number(id)),
  save: (schedule) => SlotConfig[schedule.id ? 'put' : 'add'](schedule as SlotSchedule),
})

const days = () => weekDays.map((day) => ({ value: day, name: t(getDayKey(day)) }))
/**
 * count(24) offers 0 to 23, and count(2, 30) offers 0 and 30.
 */
const count = (total: number, step = 1) =>
  Array.from({ length: total }, (_, index) => ({ value: index * step, name: String(index * step) }))
const needed = { required: 'LOGIN_MISSING_CREDENTIALS' }

/**
 * The prefix makes the field names: 'start' gives startDay, startHour and startMinute.
 */
const getMoment = (label: string, name: 'start' | 'end') =>
  group(label, [
    select(`${name}Day`, 'WEEK_DAY', days, needed),
    select(`${name}Hour`, raiseFirst(t('HOUR')), count(24), { ...needed, isHalf: true }),
    select(`${name}Minute`, raiseFirst(t('MINUTE')), count(2, 30), { ...needed, isHalf: true }),
  ])

export const getScheduleFields = ({ id }: ScheduleForm): FormField<ScheduleForm>[] => [
  getMoment('SLOT_START', 'start'),
  getMoment('SLOT_END', 'end'),
  number('slotsConfigCount', 'TRACK_NUMBER_SLOT_CONFIG', {
    // Asked only while the schedule has no id, that is before it is first saved.
    isShown: () => !id,
    props: { min: 1 },
    required: true,
  }),
]
