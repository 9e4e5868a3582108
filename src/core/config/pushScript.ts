import type { BuildConfig } from './records'

/** Where the push service publishes its web script, unless the build names another place. */
export const getPushScript = ({ onesignal_script_url }: Pick<BuildConfig, 'onesignal_script_url'>) =>
  onesignal_script_url ?? 'https://cdn.onesignal.com/sdks/OneSignalSDK.js'
