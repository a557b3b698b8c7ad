/** A point on the map, in degrees. */
export interface Coordinates {
  lat: number
  lng: number
}
