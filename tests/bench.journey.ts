/*
 * Runs every entry of `parts` as a test of its own, to show that it yields finite figures, however
 * slow they are.
 */
import { parts } from '../scripts/bench/parts'
import { trial } from '../scripts/bench/measures'
import { openBench } from '../scripts/bench/server'
import { waits } from '../scripts/waits.mjs'
import { expect, test } from './fixtures'

trial.isOn = true

for (const [name, run] of Object.entries(parts))
  test(`speed can be measured: ${name}`, async ({ browser, distDir }) => {
    test.setTimeout(2 * waits.journey) // they begin while the machine still checks the code
    const bench = await openBench(browser, distDir)
    const figures: number[] = []
    // Closes the bench even when the part fails, so that nothing stays open.
    await run(bench, (_label, client) => void figures.push(client)).finally(bench.close)
    expect(figures.length).toBeGreaterThan(0)
    expect(figures.filter((figure) => !Number.isFinite(figure))).toEqual([])
  })
