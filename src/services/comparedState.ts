// What decisions about records rest on, the same here and on the server. Kinds that need more have a `comparedState.ts`.

/** The ids of records, in whatever order they come. Some servers name a record by its id alone. */
export const idsOf = (records: ({ id?: number } | number | string)[] = []) =>
  records.map((each) => Number(typeof each === 'object' ? each.id : each)).sort((one, other) => one - other)

const texts = ['name', 'field_name', 'label', 'description', 'geolocation', 'date']
const switches = ['enabled', 'enable', 'isEssential', 'isWeeklyListing', 'isPostsStacked']

/** What most records of the back office's lists say of themselves: whoever deletes one goes by it. */
export const toListedState = (record: object) => {
  const members = record as Record<string, unknown>
  return [...texts.map((name) => members[name] || ''), ...switches.map((name) => Boolean(members[name]))]
}
