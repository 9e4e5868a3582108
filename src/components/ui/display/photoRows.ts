/** How many photos stand side by side with each one, so that every row is full and none holds more than three. */
export function getRowLengths(count: number) {
  if (count === 3) return [1, 2, 2]
  const pairs = (3 - (count % 3)) % 3
  return Array.from({ length: count }, (_, index) => (count < 3 ? count : index < pairs * 2 ? 2 : 3))
}
