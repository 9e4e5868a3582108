function countBits(word: number) {
  const pairs = word - ((word >>> 1) & 0x55555555)
  const fours = (pairs & 0x33333333) + ((pairs >>> 2) & 0x33333333)
  return (((fours + (fours >>> 4)) & 0x0f0f0f0f) * 0x01010101) >>> 24
}

/**
 * A set of people, by their ids. Figures compare thousands of people for each post and day, which takes this one 32 at
 * a time.
 */
export class Crowd {
  private bits = new Int32Array(64)

  constructor(ids: Iterable<number> = []) {
    for (const id of ids) this.put(id)
  }

  put(id: number, isIn = true) {
    const index = id >>> 5
    if (index >= this.bits.length) this.grow(2 * index)
    if (isIn) this.bits[index] |= 1 << (id & 31)
    else this.bits[index] &= ~(1 << (id & 31))
  }
  has(id: number) {
    return ((this.bits[id >>> 5] ?? 0) & (1 << (id & 31))) !== 0
  }
  private grow(length: number) {
    const before = this.bits
    this.bits = new Int32Array(length)
    this.bits.set(before)
  }

  /** Takes the others in. */
  join({ bits }: Crowd) {
    if (bits.length > this.bits.length) this.grow(bits.length)
    for (let index = 0; index < bits.length; index++) this.bits[index] |= bits[index]
    return this
  }
  /** Those who are in both, or with `false`, in this one only. */
  sharedWith({ bits }: Crowd, isIn = true) {
    const shared = new Crowd()
    shared.bits = this.bits.map((word, index) => word & (isIn ? (bits[index] ?? 0) : ~(bits[index] ?? 0)))
    return shared
  }
  countSharedWith({ bits }: Crowd) {
    let count = 0
    const length = Math.min(bits.length, this.bits.length)
    for (let index = 0; index < length; index++) count += countBits(bits[index] & this.bits[index])
    return count
  }
  get size() {
    return this.countSharedWith(this)
  }
}
