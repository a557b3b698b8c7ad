/*
 * Answers place searches from two fixed tables, without calling any map service. When the module
 * loads, the tables become two lists: one of administrative places, searched by text, and one of
 * points with coordinates, which also takes in streets and sights. The second serves the search on
 * the map as well as the lookup of a position from a written address. Texts are compared after
 * `plainText` on both sides, and the order of the rows decides ties and first matches.
 */
import type { LocationSearchResult } from '@/core/places/placeSearch'
import { plainText } from '@/core/search'
import { haversineKm } from '@/transport/points'
import type { GeocodedPlace, LatLng } from '@/transport/records'

/** The known places: name, parish, municipality, city, state, latitude, longitude. */
const PLACES: [string, string | null, string | null, string | null, string, number, number][] = [
  ['Caracas', null, 'Libertador', 'Caracas', 'Distrito Capital', 10.4806, -66.9036],
  [
    'La Candelaria',
    'La Candelaria',
    'Libertador',
    'Caracas',
    'Distrito Capital',
    10.5058,
    -66.9045,
  ],
  ['Sabana Grande', 'El Recreo', 'Libertador', 'Caracas', 'Distrito Capital', 10.4936, -66.8775],
  ['Catia', 'Sucre', 'Libertador', 'Caracas', 'Distrito Capital', 10.5146, -66.9472],
  ['El Paraíso', 'El Paraíso', 'Libertador', 'Caracas', 'Distrito Capital', 10.4872, -66.9316],
  ['Petare', 'Petare', 'Sucre', 'Caracas', 'Miranda', 10.4769, -66.8078],
  ['La Urbina', 'Petare', 'Sucre', 'Caracas', 'Miranda', 10.4912, -66.8047],
  ['La Cubana', 'Petare', 'Sucre', 'Caracas', 'Miranda', 10.4698, -66.7951],
  ['Chacao', 'Chacao', 'Chacao', 'Caracas', 'Miranda', 10.4959, -66.8533],
  ['Altamira', 'Chacao', 'Chacao', 'Caracas', 'Miranda', 10.5012, -66.8486],
  ['Los Teques', 'Los Teques', 'Guaicaipuro', 'Los Teques', 'Miranda', 10.3445, -67.0433],
  ['Guarenas', 'Guarenas', 'Plaza', 'Guarenas', 'Miranda', 10.4703, -66.6193],
  ['Catia La Mar', 'Catia La Mar', 'Vargas', 'La Guaira', 'La Guaira', 10.6038, -67.0303],
  ['Maracay', null, 'Girardot', 'Maracay', 'Aragua', 10.2469, -67.5958],
  ['Valencia', null, 'Valencia', 'Valencia', 'Carabobo', 10.162, -68.0077],
  ['Naguanagua', null, 'Naguanagua', 'Valencia', 'Carabobo', 10.2583, -68.0183],
  ['Barquisimeto', null, 'Iribarren', 'Barquisimeto', 'Lara', 10.0678, -69.3474],
  ['Maracaibo', null, 'Maracaibo', 'Maracaibo', 'Zulia', 10.6427, -71.6125],
  ['Mérida', null, 'Libertador', 'Mérida', 'Mérida', 8.5897, -71.1561],
  ['San Cristóbal', null, 'San Cristóbal', 'San Cristóbal', 'Táchira', 7.7669, -72.225],
  ['Puerto La Cruz', null, 'Sotillo', 'Puerto La Cruz', 'Anzoátegui', 10.2138, -64.6328],
  ['Ciudad Guayana', null, 'Caroní', 'Ciudad Guayana', 'Bolívar', 8.3511, -62.641],
  ['Porlamar', null, 'Mariño', 'Porlamar', 'Nueva Esparta', 10.9577, -63.8497],
  ['Amazonas', null, null, null, 'Amazonas', 3.4167, -65.8333],
]

/**
 * The ids follow the order of the rows, so a row put in the middle changes the ids of those after
 * it. Missing parts are left out of the full text: Maracay, which has no parish, becomes "Maracay,
 * Girardot, Maracay, Aragua, Venezuela".
 */
const DIRECTORY: LocationSearchResult[] = PLACES.map(
  ([location_name, parish, municipality, city, state], index) => ({
    location_id: index + 1,
    location_name,
    parish,
    municipality,
    city,
    state,
    country: 'Venezuela',
    full_text: [location_name, parish, municipality, city, state, 'Venezuela']
      .filter(Boolean)
      .join(', '),
  }),
)

/**
 * Finds places by a part of their name; those that begin with the text come first. Accents and
 * capitals don't matter.
 */
export function findPlaces(text: string): LocationSearchResult[] {
  // An empty text is contained in every row, so it gives the first eight places.
  const wanted = plainText(text.trim())
  const rank = ({ location_name }: LocationSearchResult) =>
    plainText(location_name).startsWith(wanted) ? 0 : 1
  // The search covers the full text, so a state or parish matches too: "carabobo" finds Valencia
  // and Naguanagua. Sorting comes before the cut to eight, and ties keep the table's order. For
  // "la", every row matches through "Venezuela", but La Candelaria, La Urbina and La Cubana move
  // to the front.
  return DIRECTORY.filter(({ full_text }) => plainText(full_text).includes(wanted))
    .toSorted((a, b) => rank(a) - rank(b))
    .slice(0, 8)
}

/**
 * Streets and sights, which only the search on the map finds: kind, name, street, city, latitude,
 * longitude.
 */
const LANDMARKS: [string, string, string | null, string, number, number][] = [
  ['street', 'Av. Francisco de Miranda', null, 'Caracas', 10.4925, -66.8562],
  ['street', 'Av. Libertador', null, 'Caracas', 10.4948, -66.8701],
  ['street', 'Calle Madrid', null, 'Caracas', 10.4812, -66.8609],
  ['neighbourhood', 'Las Mercedes', null, 'Caracas', 10.4801, -66.8622],
  ['neighbourhood', 'Los Palos Grandes', null, 'Caracas', 10.5025, -66.8432],
  ['poi', 'Plaza Altamira', 'Av. Francisco de Miranda', 'Caracas', 10.4965, -66.8489],
  ['poi', 'Plaza Venezuela', null, 'Caracas', 10.4969, -66.8851],
  ['poi', 'Plaza Bolívar', 'Av. Sur', 'Caracas', 10.5061, -66.9146],
  ['poi', 'Plaza Bolívar', 'Calle Colombia', 'Valencia', 10.1829, -68.0035],
  ['shop', 'Centro Comercial El Recreo', 'Av. Casanova', 'Caracas', 10.4917, -66.8772],
  ['shop', 'Sambil', 'Av. Libertador', 'Caracas', 10.4893, -66.8545],
  ['shop', 'Sambil', 'Av. Guajira', 'Maracaibo', 10.7228, -71.6325],
  ['terminal', 'Terminal La Bandera', 'Av. Nueva Granada', 'Caracas', 10.4755, -66.9001],
]

/**
 * Landmarks come first because `locate` takes the first match: "Av. Libertador, Caracas" gives the
 * avenue and not the middle of the city. The ids run on through both tables, so Caracas is 14 here
 * but 1 in `DIRECTORY`; the two kinds of id can't be exchanged.
 */
const GEOCODED = [
  ...LANDMARKS.map(([osm_type, name, street, city, lat, lng]) => {
    // Landmarks carry no state, so it is taken from the place named like their city: Valencia
    // gives Carabobo. A landmark in a city without such a row would get `undefined`.
    const state = PLACES.find(([place]) => place === city)?.[4]
    return { osm_type, name, street: street ?? name, city, state, lat, lng }
  }),
  ...PLACES.map(([name, , , city, state, lat, lng]) => {
    // A city has no street, while a district stands in for one: La Urbina becomes the street "La
    // Urbina" in Caracas.
    return { osm_type: 'place', name, street: name === city ? null : name, city, state, lat, lng }
  }),
].map((place, index) => ({ ...place, osm_id: index + 1, label: place.name, country: 'Venezuela' }))

/** The places that contain all words of a text, the nearest first. */
export function geocode(text: string, near: LatLng | null): GeocodedPlace[] {
  // Accents must be gone before this match, as `\w` knows only ASCII letters: "Bolívar" would fall
  // apart into "Bol" and "var". A text without any word finds nothing.
  const words = plainText(text).match(/\w+/g)
  if (!words) return []
  // Words may match in different fields and in any order: "sambil maracaibo" leaves only the one
  // in Maracaibo. The state isn't searched. Where no distance can be measured, all count as 0 and
  // keep the list's order.
  return GEOCODED.filter(({ name, street, city }) =>
    words.every((word) => plainText([name, street, city].join(' ')).includes(word)),
  ).toSorted((a, b) => (haversineKm(near, a) ?? 0) - (haversineKm(near, b) ?? 0))
}

/**
 * Drops everything but the coordinates, and turns a failed search into null, so that callers can
 * go on with `??`.
 */
const pointOf = (place: LatLng | undefined): LatLng | null =>
  place ? { lat: place.lat, lng: place.lng } : null

/** The position of the first known place that an address names. */
export const locate = (address: string): LatLng | null =>
  pointOf(GEOCODED.find(({ name }) => plainText(address).includes(plainText(name))))

/** The position of the city at the end of an address. */
export const locateCity = (address: string): LatLng | null =>
  pointOf(
    GEOCODED.find(
      ({ name, city }) => name === city && plainText(address.trim()).endsWith(plainText(name)),
    ),
  )
