/*
 * Gathers what the states of the metrics pages wait for; `states.ts` imports it only when one of
 * them is resolved. Most loads hand on what the service returns, while the two full lists of
 * levels and dimensions are put in order of name first.
 */
import { compareTexts } from '@/core/compareTexts'
import { AppSettings } from '@/core/settings/settings'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'

const byName = (one: { name: string }, other: { name: string }) => compareTexts(one.name, other.name)

export const loadLevelsConfigs = () => Levels.getLevelConfigsByLevelsUsersCounts()
export const loadOrganizationalUnits = () => OrganizationalUnits.getAllWithStaff()
export const loadLevel = (id: number) => Levels.getLevel(id)
export const loadDashboardLevels = () => AppSettings.getTextConfig('DASHBOARD_METRICS_LEVEL')
/**
 * `sort` reorders the very array that the service resolved with, and makes no copy.
 */
export const loadAllLevelConfigs = async () => (await Levels.getLevelConfigs()).sort(byName)
export const loadAllLevels = async () => (await Levels.getLevelsDetails()).sort(byName)

/** The shared tags whose reach the charts show, joined by ",". */
export const loadFollowedTags = async () => (await AppSettings.getTextConfig('SHARED_TAGS_REACHES'))?.value || null
