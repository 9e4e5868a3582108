/** Random numbers that are the same in each run, so that the demo data is always the same. */
export class Chance {
  constructor(private state: number) {}

  /** From 0 up to 1. */
  next() {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }

  /** A whole number from 0 up to the limit. */
  below(limit: number) {
    return Math.floor(this.next() * limit)
  }

  pick<T>(list: T[]): T {
    return list[this.below(list.length)]
  }

  /** Some of the list, each at most once. */
  some<T>(list: T[], count: number): T[] {
    const left = [...list]
    return Array.from({ length: Math.min(count, left.length) }, () => left.splice(this.below(left.length), 1)[0])
  }
}
