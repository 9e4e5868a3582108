/**
 * Members beyond the interface (`./beyond`) with what each protects, and the switch by which a server says that it takes
 * them. The first ones came together with the ids of writes. **Each new member gets a switch of its own**: customers have
 * built their servers to what was known on the day, and those would lose it, or refuse the whole request.
 */
export const beyondSwitches = {
  /** Of a question, an answer or a field of a campaign: it is found again after others have moved, or have new words. */
  id: 'HAS_WRITE_IDS',
  /** The last one that is known, of a list that others answer as a whole. */
  after: 'HAS_WRITE_IDS',
  /** The setting or language that is new, among all that are sent: a colleague may have changed the others since. */
  changed: 'HAS_WRITE_IDS',
  /** Ids of the files that somebody has taken away: any others stay, also those that a colleague has added since. */
  removed_files: 'HAS_WRITE_IDS',
  /** Choices of a form that have other names now: what people have answered, and rules about it, follow. */
  renamedValues: 'HAS_WRITE_IDS',
}
