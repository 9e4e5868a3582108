// Makes the phone application of the customer that QUORVEL_BUILD names, or renews it: docs/phone.md.
import { existsSync } from 'node:fs'
import { findMadeApplication, fitAndroid } from './android'
import { customer } from './customer'
import { fitIphone } from './iphone'
import { drawPictures } from './pictures'
import { runCapacitor } from './tools'

process.env.VERBOSE = 'false' // else the tools tell each file that they read

const { folder, id, title, version } = customer
const made = findMadeApplication() ?? id
if (made !== id) {
  console.error(`${folder} holds the application ${made}. Remove the folder to make ${id}.`)
  process.exit(1)
}

for (const system of ['android', 'ios']) runCapacitor(existsSync(`${folder}/${system}`) ? 'sync' : 'add', system)
fitAndroid()
await fitIphone()
await drawPictures()

console.log(`
${title} ${version} is ready to be built:
  ${folder}/android                  in Android Studio
  ${folder}/ios/App/App.xcodeproj    in Xcode
`)
