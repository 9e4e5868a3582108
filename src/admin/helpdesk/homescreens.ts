/*
 * Builds the admin list of home screens, with their audience, present state, position and number
 * of reads. `load` fetches the articles and the shared choices, then asks which articles address
 * nobody and keeps the answer as a function, which `describeState` calls for the rows. Editing
 * goes through a panel that is given the same `getHomescreens` as the list.
 */
import { shallowRef } from 'vue'
import { audience } from '@/admin/fields/fields'
import { defineList } from '@/components/shell/list/defineList'
import { dateTime, group, number, select, tick } from '@/components/ui/form/fields'
import { toMoment } from '@/core/moments'
import { t, tIfKnown } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { dateFormat } from '@/presentation/dates'
import {
  createHomescreen,
  HelpdeskAdministration,
  isImageToBig,
  type AdminArticle,
} from '@/services/knowledge/helpdesk/administration'
import { isWritten } from '@/services/knowledge/helpdesk/records'
import { findWrongEnd } from '@/services/period'
import { findUnaddressed } from '@/services/workspaces/audience'
import { toHelpPageState } from '@/services/knowledge/helpdesk/comparedState'
import { createArticlePanel } from './articlePanel'
import { choices, loadChoices, loadWithChoices } from './choices'
import { getLanguageFields } from './languageFields'

const { getHomescreens, deleteArticle, downloadStats, titleOf } = HelpdeskAdministration

const panel = createArticlePanel('add_edit_homescreen', getHomescreens)

const visibilities = () =>
  ['both', 'web', 'mobile'].map((value) => ({
    value,
    name: t(`ADMIN_MENU_HELPDESK_HOMESCREENS_VISIBILITY_${value.toUpperCase()}`),
  }))
const getDate = (name: 'startsAt' | 'endsAt', placeholder: string) =>
  dateTime<AdminArticle>(name, placeholder, {
    isHalf: true,
    // Gives false for the start, so a wrong period is reported at the end date alone.
    check: (_date, { startsAt, endsAt }) => name === 'endsAt' && findWrongEnd(startsAt, endsAt),
    props: () => ({
      isWholeHours: true,
      min: new Date(),
      firstView: 'months',
      ends: name === 'endsAt' ? 'evening' : undefined,
    }),
  })

/**
 * The place in this array is the number in `target`, so the order must stay: 0 is ALL, 3 is
 * WORKSPACE. A missing target counts as 1, INTERNAL, while `??` lets a real 0 through.
 */
const audiences = ['ALL', 'INTERNAL', 'EXTERNAL', 'WORKSPACE', 'LEVEL']
const describeAudience = ({ target }: AdminArticle) =>
  tIfKnown(`ADMIN_MENU_HELPDESK_COMMON_TARGET_${audiences[Number(target ?? 1)]}_LABEL`)

/** Chosen by data feeds or regions, but none of them is, or all have been deleted since. */
const isForNobody = ofPerson(shallowRef<(article: AdminArticle) => boolean>(() => false))

async function load() {
  const articles = await loadWithChoices(getHomescreens)
  // Has to be set before the rows are returned: the start value answers false for every article,
  // and `describeState` could then call one active that is for nobody.
  isForNobody.value = await findUnaddressed(articles)
  return articles
}

/** Whether people see it today. */
function describeState(article: AdminArticle) {
  // The first test that applies wins: no text in any language, nobody addressed, not begun, no
  // end, and last the end date. With a start on 1 May and an end on 10 May it gives "from" on 28
  // April, "active until" on 5 May and "over" on 12 May.
  const { contents, startsAt, endsAt } = article
  // Taken once, so that start and end are measured against the same moment.
  const now = toMoment()
  if (!Object.values(contents ?? {}).some(isWritten)) return t('UI_EMPTY_NOBODY_SEES')
  if (isForNobody.value(article)) return t('UI_CHOSEN_FOR_NOBODY')
  if (startsAt && toMoment(startsAt).isAfter(now)) return t('UI_FROM_X', { date: dateFormat(startsAt, 'simple') })
  if (!endsAt) return t('UI_ACTIVE')
  return toMoment(endsAt).isAfter(now) ? t('UI_ACTIVE_UNTIL_X', { date: dateFormat(endsAt, 'simple') }) : t('UI_OVER')
}

const describeFrequency = ({ isFirstConnectionHomescreen }: AdminArticle) =>
  t(isFirstConnectionHomescreen ? 'UI_AT_FIRST_SIGN_IN_ONLY' : 'UI_ONCE_PER_PERSON')

/** What people read and accept after signing in. */
export default defineList<AdminArticle, typeof choices>({
  title: 'ADMIN_MENU_HELPDESK_COMMON_HOMESCREENS_TITLE_LABEL',
  load,
  search: (article) => [titleOf(article)],
  columns: () => [
    { key: 'name', name: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', selector: titleOf, sortable: true },
    { name: 'UI_WHOM', selector: describeAudience },
    { name: 'UI_DISPLAY_LABEL', selector: describeState },
    { name: 'UI_HOW_OFTEN', selector: describeFrequency },
    {
      key: 'position',
      name: 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL',
      selector: ({ homescreen_position }) => homescreen_position,
      sortable: true,
    },
    {
      key: 'reads',
      name: 'ADMIN_MENU_HELPDESK_COMMON_READS_LABEL',
      // A missing list of reads counts as 0, so the column sorts by numbers throughout.
      selector: ({ helpdeskArticleRead }) => helpdeskArticleRead?.length ?? 0,
      sortable: true,
    },
  ],
  rowActions: () => [
    { icon: 'download', label: 'ADMIN_MENU_HELPDESK_COMMON_DOWNLOAD_BUTTON_LABEL', run: downloadStats },
  ],
  edit: {
    panel,
    load: loadChoices, // the form may be opened before the list has come
    title: 'ADMIN_MENU_HELPDESK_HOMESCREENS_MODAL_TITLE',
    addLabel: 'ADMIN_MENU_HELPDESK_COMMON_ADD_HOMESCREEN_BUTTON_LABEL',
    isFullscreen: true,
    // A function, so that the codes are read late: at import `choices.codes` is still empty.
    blank: () => createHomescreen(choices.codes),
    fields: (article) => [
      getLanguageFields(article, (contents) => isImageToBig(contents) && 'IMAGE_TOO_BIG'),
      audience(),
      group('ADMIN_MENU_HELPDESK_HOMESCREENS_PROGRAM', [
        getDate('startsAt', 'QV_CREATE_CAMPAIGN_DATE_START_PLACEHOLDER'),
        getDate('endsAt', 'QV_CREATE_CAMPAIGN_DATE_END_PLACEHOLDER'),
      ]),
      tick('isFirstConnectionHomescreen', 'ADMIN_MENU_HELPDESK_HOMESCREENS_FIRST_CONNECTION', {
        hint: 'UI_HOME_SCREEN_COMES_ONCE',
      }),
      select('visibility', 'ADMIN_MENU_HELPDESK_HOMESCREENS_VISIBILITY', visibilities),
      number('homescreen_position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL', {
        hint: 'UI_SMALLEST_NUMBER_COMES_FIRST',
      }),
    ],
  },
  remove: {
    send: deleteArticle,
    toState: toHelpPageState,
    label: 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL',
  },
})
