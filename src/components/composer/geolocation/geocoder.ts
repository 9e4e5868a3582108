import { Config } from '@/core/config/config'

export interface Position {
  address: string
  lat: number | null
  lng: number | null
}

/** A place as the outside service of maps describes it. */
export interface GeocoderResult {
  formatted_address: string
  geometry: { location: { lat: () => number; lng: () => number } }
}

type Question = { address: string } | { location: { lat: number; lng: number } }
interface Geocoder {
  geocode: (question: Question, tell: (results: GeocoderResult[] | null, status: string) => void) => unknown
}
type WithMaps = Window & { google?: { maps?: { Geocoder?: new () => Geocoder } } }

export const hasMaps = () => !Config.isExternalDependencyRestricted('googlemaps')

/** Nothing is found while the service can't be reached. */
export function geocode(question: Question) {
  const Maker = hasMaps() ? (window as WithMaps).google?.maps?.Geocoder : undefined
  if (!Maker) return Promise.resolve<GeocoderResult[]>([])
  return new Promise<GeocoderResult[]>((resolve) => {
    // The service calls back and rejects a promise as well: the callback is enough.
    const asked = new Maker().geocode(question, (results, status) => resolve(status === 'OK' ? (results ?? []) : []))
    Promise.resolve(asked).catch(() => {})
  })
}

export const toPosition = ({ formatted_address, geometry: { location } }: GeocoderResult): Position => ({
  address: formatted_address,
  lat: location.lat(),
  lng: location.lng(),
})
