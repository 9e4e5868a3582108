import { installFakePhone } from './fakePhone'

/** Stands in for the phone in tests. Import it first: the real bridge is in the page before any script runs. */
export const bridge = installFakePhone('ios', {
  'App.getInfo': { name: 'Quorvel', id: 'test.quorvel.app', version: '2.1.0', build: '57' },
  'App.exitApp': undefined,
  'Device.getInfo': { platform: 'ios', manufacturer: 'Apple', osVersion: '17.4' },
  'Device.getId': { identifier: 'phone-1' },
  'Network.getStatus': { connected: true },
  'Keyboard.hide': undefined,
  'Keyboard.setAccessoryBarVisible': undefined,
  'Keyboard.setResizeMode': undefined,
  'SystemBars.setStyle': undefined,
  'Browser.close': undefined,
  'BiometricAuthNative.internalAuthenticate': undefined,
})
