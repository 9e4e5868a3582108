import { compareTexts } from '@/core/compareTexts'
import { computed, reactive, ref } from 'vue'
import { toMoment } from '@/core/moments'
import { onlyLatest, sendRequest } from '@/core/request'
import { Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import type { PhotoLibraryFilters, PhotoLibraryItem } from '@/services/missions/records'

export const idOf = ({ attachment }: PhotoLibraryItem) => attachment.id!

export function toLegend({ attachment, mission_name, step }: PhotoLibraryItem) {
  const { level, user } = attachment.campaign_mission_submit ?? {}
  const moment = toMoment(attachment.created_at)
  const [day, hour, minute] = ['DD/MM/YY', 'HH', 'mm'].map((part) => moment.format(part))
  const date = t('UI_ON_DATE_AT', { day, hour, minute })
  const subject = [date, level?.name, mission_name, step?.title].filter(Boolean).join(', ')
  const name = [user?.first_name, user?.last_name].filter(Boolean).join(' ')
  return name ? t('UI_X_BY', { title: subject, name }) : subject
}

/** The photos that somebody looks at: a page of them, how they are filtered, and those that are ticked. */
export function useLibrary() {
  const { page = 1, order = 'DESC', levelId = null, missionId = null, stepIndex = null } = Route.params
  const wanted = reactive({ page, order, levelId, missionId, stepIndex }) as {
    page: number
    order: string
    levelId: number | null
    missionId: number | null
    stepIndex: number | null
  }
  const photos = ref<PhotoLibraryItem[]>()
  const totalPages = ref(1)
  const hasFailed = ref(false)
  /** All the lists to filter by come at once. */
  const offered = sendRequest(async () => (await MissionCampaign.getMissionsAndLevelsFilters()) ?? {})
  const filters = computed<PhotoLibraryFilters>(() => offered.value ?? {})
  /** In the order in which they were ticked, over pages and filters. */
  const selected = ref<number[]>([])

  const latest = onlyLatest()
  /** If the filters leave the page empty, the last page shows. */
  function refresh(): Promise<void> {
    const { page, order, levelId, missionId, stepIndex } = wanted
    return latest(
      MissionCampaign.getPhotoLibrary(page, order, levelId, missionId, stepIndex),
      (found) => {
        totalPages.value = Math.max(1, Number(found.total_pages) || 1)
        if (page > totalPages.value) {
          wanted.page = totalPages.value
          return refresh()
        }
        photos.value = found.library ?? []
        hasFailed.value = false
      },
      () => (hasFailed.value = true),
    )
  }

  function change(changes: Partial<typeof wanted>) {
    Object.assign(wanted, changes)
    lastMission.value = wanted.missionId ?? lastMission.value
    // Another mission may not have as many steps.
    if (wanted.missionId && (wanted.stepIndex ?? -1) >= steps.value.length) wanted.stepIndex = null
    return refresh()
  }

  /** The mission chosen last: its steps are still offered when the filter by mission is cleared. */
  const lastMission = ref(wanted.missionId)
  const steps = computed(() => {
    const mission = filters.value.missions?.find(({ id }) => Number(id) === lastMission.value)
    return (mission?.steps ?? []).map(({ title }, value) => ({ name: title, value }))
  })
  const levels = computed(() =>
    [...(filters.value.realizationsLevels ?? [])]
      .sort((one, other) => compareTexts(one.name, other.name))
      .map(({ id, name }) => ({ name, value: Number(id) })),
  )
  const missions = computed(() =>
    [...(filters.value.missions ?? [])]
      .sort((one, other) => other.created_at.localeCompare(one.created_at))
      .map(({ id, title }) => ({ name: title, value: Number(id) })),
  )

  const toggle = (id: number) =>
    (selected.value = selected.value.includes(id)
      ? selected.value.filter((each) => each !== id)
      : [...selected.value, id])

  refresh()
  return reactive({
    wanted,
    photos,
    totalPages,
    hasFailed,
    offered,
    selected,
    steps,
    levels,
    missions,
    refresh,
    change,
    toggle,
  })
}
export type Library = ReturnType<typeof useLibrary>
