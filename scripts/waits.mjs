/**
 * How long tests wait for something to happen, in milliseconds. A busy machine is many times slower than an idle one,
 * and a long limit costs nothing when all goes well: raise it here, not in the tests.
 */
export const waits = {
  /** For one thing: a text on the page, a call, a changed record. */
  one: 20_000,
  unitTest: 60_000,
  journey: 120_000,
}
