/**
 * Holds in one list what the application asks for on both systems, so that they can't drift apart.
 * android.ts turns android and feature into lines of the manifest, and iphone.ts gives the reason
 * in fr or en to each key in iphone. An entry without android, such as the one for Face ID, adds
 * nothing to the manifest.
 */
interface Permission {
  /** Names of Android's permissions. */
  android?: string[]
  /** What a phone may lack without being unable to run the application. */
  feature?: string
  /** Keys under which iPhones expect the reason. */
  iphone: string[]
  /**
   * Also stands in Info.plist itself if the customer's language is French.
   */
  fr: string
  /**
   * Stands in Info.plist for customers of any other language, so phones set to neither French nor
   * English show it.
   */
  en: string
}

/** What the application may ask its owner for. */
export const permissions: Permission[] = [
  {
    iphone: ['NSFaceIDUsageDescription'],
    fr: 'Votre visage déverrouille l’application.',
    en: 'Your face unlocks the application.',
  },
  {
    android: ['READ_CALENDAR', 'WRITE_CALENDAR'],
    iphone: ['NSCalendarsFullAccessUsageDescription', 'NSCalendarsUsageDescription'],
    fr: 'Les événements que vous choisissez sont ajoutés à votre calendrier.',
    en: 'Events that you choose are added to your calendar.',
  },
  {
    android: ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
    feature: 'location.gps',
    iphone: ['NSLocationWhenInUseUsageDescription', 'NSLocationAlwaysAndWhenInUseUsageDescription'],
    fr: 'Vous pouvez indiquer dans une publication où vous êtes.',
    en: 'You can say in a post where you are.',
  },
  {
    android: ['CAMERA'],
    feature: 'camera',
    iphone: ['NSCameraUsageDescription'],
    fr: 'Vous pouvez prendre des photos et des vidéos pour vos publications et vos messages.',
    en: 'You can take pictures and films for your posts and messages.',
  },
  {
    iphone: ['NSMicrophoneUsageDescription'],
    fr: 'Les vidéos que vous filmez ont du son.',
    en: 'Films that you take have sound.',
  },
  {
    iphone: ['NSPhotoLibraryUsageDescription'],
    fr: 'Vous pouvez joindre vos photos à vos publications et à vos messages.',
    en: 'You can attach your photos to your posts and messages.',
  },
  {
    iphone: ['NSPhotoLibraryAddUsageDescription'],
    fr: 'Les images que vous enregistrez rejoignent vos photos.',
    en: 'Pictures that you save are added to your photos.',
  },
]
