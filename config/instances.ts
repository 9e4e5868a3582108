import type { BuildConfig } from '../src/core/config/records'
import demo from './demo'

/** One application for several customers: each person names their company first. The local server is "demo". */
const instances: BuildConfig = {
  ...demo,
  loginStateName: 'welcome',
  instance_url: 'http://localhost:8080/api/instance-lookup/{domain}',
  who_are_we_url: 'https://www.quorvel.test/',
}

export default instances

export { override } from './demo'
