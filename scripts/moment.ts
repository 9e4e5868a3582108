/**
 * When every test begins, on the machine's clock: a Wednesday morning, weeks away from both clock changes.
 * `MOMENT="2026-12-31T23:30" npm test` tries another one.
 */
export const moment = process.env.MOMENT || '2027-06-16T10:00'

export const timeUntil = (moment: string) => {
  const time = Date.parse(moment)
  if (isNaN(time)) throw new Error(`"${moment}" is no moment. Write it as 2026-12-31T23:30.`)
  return time - Date.now()
}

/** Moves the clock of this process or page on, and it keeps running. Browsers get it as text: it uses nothing else. */
export function moveClock(by: number) {
  const { now } = Date
  Date.now = () => now() + by
  globalThis.Date = new Proxy(Date, {
    construct: (date, parts, target) => Reflect.construct(date, parts.length ? parts : [now() + by], target),
    apply: (date) => new date(now() + by).toString(),
  })
  Date.prototype.constructor = Date
}
