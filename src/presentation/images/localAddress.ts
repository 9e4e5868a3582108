const localAddresses = new WeakMap<Blob, string>()

/** An address that shows a file before it is uploaded. */
export function getLocalAddress(file: Blob) {
  const known = localAddresses.get(file)
  if (known) return known
  const address = URL.createObjectURL(file)
  localAddresses.set(file, address)
  return address
}
