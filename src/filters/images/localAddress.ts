const localAddresses = new WeakMap<Blob, string>()

/** Shows a file that is still on the person's device. */
export function getLocalAddress(file: Blob) {
  const known = localAddresses.get(file)
  if (known) return known
  const address = URL.createObjectURL(file)
  localAddresses.set(file, address)
  return address
}
