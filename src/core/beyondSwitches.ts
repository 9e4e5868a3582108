/**
 * The switch by which a server says that it takes a member beyond the interface (`./beyond`). The first ones came
 * together with the ids of writes. **Each new member gets a switch of its own**: customers have built their servers to
 * what was known on the day, and those would lose it, or refuse the whole request.
 */
export const beyondSwitches = {
  id: 'HAS_WRITE_IDS',
  after: 'HAS_WRITE_IDS',
  changed: 'HAS_WRITE_IDS',
  removed_files: 'HAS_WRITE_IDS',
  renamedValues: 'HAS_WRITE_IDS',
}
