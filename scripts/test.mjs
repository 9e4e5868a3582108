// Everything that must hold before a change lands, side by side where it can be.
import { installTestBrowser } from './chromium.mjs'
import { build, checkFormat, checkSize, checkTypes, finish, lint, runJourneys, runUnitTests } from './steps.mjs'

async function checkClient() {
  // Both keep all processors busy, and journeys wait for what comes.
  const [isBuilt] = await Promise.all([build(), runUnitTests(), installTestBrowser()])
  if (isBuilt) await Promise.all([checkSize(), runJourneys()])
}

await Promise.all([checkFormat(['.']), checkTypes(), lint(['.']), checkClient()])
finish()
