// Everything that must hold before a change lands, side by side where it can be.
import { installTestBrowser } from './chromium.mjs'
import { build, checkFormat, checkSize, checkTypes, finish, lint, runJourneys, runUnitTests } from './steps.mjs'

async function checkClient() {
  // Not together with the journeys: both keep all processors busy, and journeys would time out.
  const [isBuilt] = await Promise.all([build(), runUnitTests(), installTestBrowser()])
  if (isBuilt) await Promise.all([checkSize(), runJourneys()])
}

await Promise.all([checkFormat(['.']), checkTypes(), lint(['.']), checkClient()])
finish()
