/*
 * Turns a post into an event with days, a title, a colour and a position. Settings of the
 * workspace choose between the post's own fields and the answers in its form, with something to
 * fall back on where the chosen source is empty. `toEvent` gets the raw values from the shared
 * `Calendar` and cuts the dates to days, which `isOnDay` compares as texts.
 */
import { toMoment } from '@/core/moments'
import { clipText } from '@/presentation/html/clipText'
import { typedFormat } from '@/core/translations/figures'
import { striptags } from '@/presentation/text'
import { groupCollections } from '@/services/posts/answers'
import type { Post, WorkspaceFormInputValue } from '@/services/posts/records'
import { readSetting } from '@/services/workspaces/forms/period'

/**
 * `Number` lets an id match whether it came as a number or as a text. Only the first match is
 * returned, so the entries of a collection have to be grouped before.
 */
const findAnswer = (answers: WorkspaceFormInputValue[] | undefined, inputId: number) =>
  answers?.find(({ workspace_form_input: { id } }) => Number(id) === inputId)

/**
 * A kind that isn't listed gives undefined, and the fallbacks of both dates build on that.
 */
const ownDates: Record<string, 'created_at' | 'updated_at' | 'edited_at'> = {
  createdAt: 'created_at',
  updatedAt: 'updated_at',
  editedAt: 'edited_at',
}

const join = (texts: unknown[] = []) => texts.filter(Boolean).join(', ')

/**
 * Expects answers that went through `groupCollections`, since a collection is read from `values`.
 * An empty text means that there is nothing to show, and `getEventTitle` then takes the content.
 */
function toText({ workspace_form_input: { type }, ...answer }: WorkspaceFormInputValue) {
  if (type === 'recipients') return join(answer.recipients?.map(({ name }) => name))
  if (type === 'collection') return join(answer.values?.map(({ text }) => text))
  if (type === 'numeric') return typedFormat(answer.number)
  if (type === 'position') return answer.address ?? ''
  return type === 'long_text' ? striptags(answer.text ?? '') : (answer.text ?? '')
}

/** When, as what and in which colour a post stands in a calendar: its workspace says so. */
class CalendarService {
  getEventDate({ workspace, workspace_form_input_values: answers, ...post }: Post): string {
    const { kind, inputId } = readSetting(workspace.calendar_sort_field)
    const given = kind === 'custom' ? findAnswer(answers, inputId)?.date : post[ownDates[kind] ?? 'edited_at']
    // With `||` an empty text is passed over as well, not only a missing date.
    return (given || post.edited_at || post.created_at)!
  }

  getEventEndDate(post: Post): string {
    const { kind, inputId } = readSetting(post.workspace.calendar_end_field)
    // Unlike the start, an unknown kind gives nothing here instead of `edited_at`. An event that
    // begins at its creation and has no end field so lasts one day, and doesn't stretch to the
    // last edit.
    const given =
      kind === 'custom'
        ? findAnswer(post.workspace_form_input_values, inputId)?.date
        : ownDates[kind] && post[ownDates[kind]]
    return given || this.getEventDate(post)
  }

  /** Never empty while the post says anything. */
  getEventTitle({ workspace, user, content, workspace_form_input_values: answers }: Post) {
    const { kind, inputId } = readSetting(workspace.calendar_title_field)
    if (kind === 'author') return `${user.first_name} ${user.last_name}`
    // Grouping comes first: two answers to input 7, "Jardin" and "Caisses", become one with the
    // title "Jardin, Caisses".
    const answer = kind === 'custom' && findAnswer(this.processPostWorkspaceFormInputValues(answers), inputId)
    return (answer && toText(answer)) || striptags(content ?? '')
  }

  getEventColorAsHex({ workspace, post_status, workspace_form_input_values: answers }: Post) {
    // A status without a colour doesn't end the search; the answer and the workspace follow.
    if (workspace.has_calendar_background_color_as_status && post_status?.color) return post_status.color
    const own = answers?.find(({ workspace_form_input: { label } }) => label === 'color')?.text
    return own || workspace.icon_color
  }

  processPostWorkspaceFormInputValues(answers?: WorkspaceFormInputValue[]) {
    return groupCollections(answers)
  }
}

export const Calendar = new CalendarService()

/**
 * With the year first and leading zeros, the order of the texts is that of the days. Both the
 * check of the end in `toEvent` and `isOnDay` need this form.
 */
const toDay = (date: string) => toMoment(date).format('YYYY-MM-DD')

export interface CalendarEvent {
  id: number
  post: Post
  title: string
  color?: string
  /** Days, "YYYY-MM-DD"; the last one belongs to it. */
  start: string
  end: string
  /** A place among those of the same day. */
  pos: number | null
}

/** Where several workspaces stand side by side, each has its own colour. */
export function toEvent(post: Post, hasOwnColors: boolean): CalendarEvent {
  const start = toDay(Calendar.getEventDate(post))
  // This may lie before the start, as when somebody mixes up two date fields. With a start on
  // 2026-03-12 and an end on 2026-03-10, the event gets 2026-03-12 for both.
  const end = toDay(Calendar.getEventEndDate(post))
  // `pos` takes the whole number at the beginning of the answer's text, or else its number: "2b"
  // gives 2. No answer, a text without a number and 0 all give null.
  const position = post.workspace_form_input_values?.find(({ workspace_form_input: { label } }) => label === 'position')
  return {
    id: post.id,
    post,
    title: clipText(Calendar.getEventTitle(post)),
    color: hasOwnColors ? Calendar.getEventColorAsHex(post) : post.workspace.icon_color,
    start,
    end: end < start ? start : end,
    pos: parseInt(position?.text ?? `${position?.number ?? ''}`, 10) || null,
  }
}

export const isOnDay = ({ start, end }: CalendarEvent, day: string) => start <= day && day <= end
