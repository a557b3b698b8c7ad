/*
 * Orders suggestions by the sum of two scores, one for the fit of their text and one for their
 * nearness. The query and the places are first reduced to the same plain form of letters a to z,
 * digits and single spaces. `textScorer` prepares the query once and returns the function that is
 * run on each place.
 */
import { plainText } from '@/core/search'
import { haversineKm } from '../points'
import type { LatLng } from '../records'
import type { PlaceSuggestion } from './geocoders'

const PLACE_STOP_WORDS = 'de del la el los las en av avenida cc centro'.split(' ')

const CITY_ALIASES = {
  caracas: ['caracas', 'ccs'],
  maracaibo: ['maracaibo'],
  valencia: ['valencia'],
  barquisimeto: ['barquisimeto'],
  maracay: ['maracay'],
  maturin: ['maturin'],
  merida: ['merida'],
  puerto_ordaz: ['puerto ordaz', 'ciudad guayana'],
  san_cristobal: ['san cristobal'],
  barcelona: ['barcelona'],
  lecheria: ['lecheria'],
}

/** The points for a distance of up to so many kilometres. */
const NEARNESS = [
  [2, 170],
  [5, 130],
  [15, 90],
  [40, 55],
  [120, 20],
  [350, 0],
  [700, -120],
  [Infinity, -220],
] as const

export const normalizePlaceText = (text = ''): string =>
  plainText(text)
    .replace(/[^a-z0-9]+/g, ' ')
    .trim()

/**
 * Leaves the distinct words that tell places apart: `av libertador de caracas` gives `libertador`
 * and `caracas`.
 */
const placeQueryTokens = (text: string) =>
  [...new Set(normalizePlaceText(text).split(' '))].filter(
    (word) => word.length >= 3 && !PLACE_STOP_WORDS.includes(word),
  )

function detectCities(text: string): string[] {
  const plain = normalizePlaceText(text)
  return Object.entries(CITY_ALIASES)
    .filter(([, aliases]) => aliases.some((alias) => plain.includes(alias)))
    .map(([city]) => city)
}

export interface Wanted {
  query: string
  proximity?: LatLng | null
  /** Any text that tells where the user is. */
  localContextText?: string
}

/** Scores how well a place's text fits what was typed, and the city that is meant. */
function textScorer({ query, localContextText = '' }: Wanted) {
  const phrase = normalizePlaceText(query)
  const words = placeQueryTokens(query)
  // Words that were typed as well are left out, so they aren't counted twice.
  const around = placeQueryTokens(localContextText).filter((word) => !words.includes(word))
  const named = detectCities(query)
  // A city in the query outranks the user's surroundings: `plaza valencia` typed in Caracas means
  // Valencia.
  const meant = named.length > 0 ? named : detectCities(localContextText)

  return (text: string) => {
    // For the query `sambil caracas` without local context, `sambil av libertador caracas` lacks
    // the whole phrase but has both words, 56, and the right city, 160: 216 in all.
    let score = 0
    if (phrase && text.startsWith(phrase)) score += 180
    if (phrase && text.includes(phrase)) score += 90
    for (const word of words) score += text.includes(word) ? 28 : -18
    for (const word of around) if (text.includes(word)) score += word.length >= 6 ? 40 : 24
    const cities = detectCities(text)
    // A text that names no city is neither favoured nor punished.
    if (meant.length > 0 && cities.length > 0) {
      score += cities.some((city) => meant.includes(city)) ? 160 : -260
    }
    return score
  }
}

/** Sorts places by likelihood, equally likely ones by distance, and then as they came. */
export function rankPlaces(places: PlaceSuggestion[], wanted: Wanted): PlaceSuggestion[] {
  const scoreOf = textScorer(wanted)
  return places
    .map((place) => {
      const { shortLabel, label, address, context, coords } = place
      const distanceKm = haversineKm(wanted.proximity, coords)
      // The first limit not exceeded counts, so `NEARNESS` must stay in ascending order: 12 km
      // gives 90. An unknown distance matches no row and gives 0.
      const nearness = NEARNESS.find(([km]) => distanceKm !== null && distanceKm <= km)?.[1] ?? 0
      const text = normalizePlaceText([shortLabel, label, address, ...context].join(' '))
      // Puts unknown distances last among equal scores. With `Infinity`, subtracting two of them
      // would give NaN in place of 0.
      const far = distanceKm ?? Number.MAX_VALUE
      return { place: { ...place, distanceKm }, score: scoreOf(text) + nearness, far }
    })
    .toSorted((a, b) => b.score - a.score || a.far - b.far)
    .map(({ place }) => place)
}
