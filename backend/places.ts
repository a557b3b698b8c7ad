/*
 * Finds Venezuelan places by any part of their description. The rows are expanded once, when the
 * module loads, into records with a joined full text. A search strips accents and capitals from
 * both sides, filters on that text, and then lifts the names that begin with it.
 */
import type { LocationSearchResult } from '@/core/placeSearch'

/** The place directory: name, parish, municipality, city, state. */
const PLACES: [string, string | null, string | null, string | null, string][] = [
  ['Caracas', null, 'Libertador', 'Caracas', 'Distrito Capital'],
  ['La Candelaria', 'La Candelaria', 'Libertador', 'Caracas', 'Distrito Capital'],
  ['Sabana Grande', 'El Recreo', 'Libertador', 'Caracas', 'Distrito Capital'],
  ['Catia', 'Sucre', 'Libertador', 'Caracas', 'Distrito Capital'],
  ['El Paraíso', 'El Paraíso', 'Libertador', 'Caracas', 'Distrito Capital'],
  ['Petare', 'Petare', 'Sucre', 'Caracas', 'Miranda'],
  ['La Urbina', 'Petare', 'Sucre', 'Caracas', 'Miranda'],
  ['La Cubana', 'Petare', 'Sucre', 'Caracas', 'Miranda'],
  ['Chacao', 'Chacao', 'Chacao', 'Caracas', 'Miranda'],
  ['Altamira', 'Chacao', 'Chacao', 'Caracas', 'Miranda'],
  ['Los Teques', 'Los Teques', 'Guaicaipuro', 'Los Teques', 'Miranda'],
  ['Guarenas', 'Guarenas', 'Plaza', 'Guarenas', 'Miranda'],
  ['Catia La Mar', 'Catia La Mar', 'Vargas', 'La Guaira', 'La Guaira'],
  ['Maracay', null, 'Girardot', 'Maracay', 'Aragua'],
  ['Valencia', null, 'Valencia', 'Valencia', 'Carabobo'],
  ['Naguanagua', null, 'Naguanagua', 'Valencia', 'Carabobo'],
  ['Barquisimeto', null, 'Iribarren', 'Barquisimeto', 'Lara'],
  ['Maracaibo', null, 'Maracaibo', 'Maracaibo', 'Zulia'],
  ['Mérida', null, 'Libertador', 'Mérida', 'Mérida'],
  ['San Cristóbal', null, 'San Cristóbal', 'San Cristóbal', 'Táchira'],
  ['Puerto La Cruz', null, 'Sotillo', 'Puerto La Cruz', 'Anzoátegui'],
  ['Ciudad Guayana', null, 'Caroní', 'Ciudad Guayana', 'Bolívar'],
  ['Porlamar', null, 'Mariño', 'Porlamar', 'Nueva Esparta'],
  ['Amazonas', null, null, null, 'Amazonas'],
]

/**
 * Ids follow the position in the list, so a row inserted in the middle renumbers those after it.
 * Missing parts are left out of the text: "Maracay, Girardot, Maracay, Aragua, Venezuela" has no
 * parish.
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
 * NFD splits a letter from its accent, and the accent is then removed: "Mérida" becomes "merida",
 * and "Mariño" becomes "marino".
 */
const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

/** Places whose name begins like the text come first; accents and capitals don't matter. */
export function findPlaces(text: string): LocationSearchResult[] {
  // Blank text is contained in everything, so it returns the first eight places.
  const wanted = plain(text.trim())
  const rank = ({ location_name }: LocationSearchResult) =>
    plain(location_name).startsWith(wanted) ? 0 : 1
  // The sort is stable, so places of equal rank keep the directory's order. "mar" gives Maracay
  // and Maracaibo, then Catia La Mar and Porlamar, which merely contain it.
  return DIRECTORY.filter(({ full_text }) => plain(full_text).includes(wanted))
    .toSorted((a, b) => rank(a) - rank(b))
    .slice(0, 8)
}
