/** Names the unit tests that passed only at the second try. */
export default class {
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky) console.log(`flaky: ${test.module.relativeModuleId} > ${test.fullName}`)
  }
}
