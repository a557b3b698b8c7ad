/*
 * Asks two geocoders at the same time, joins their answers, removes repeats and returns the best
 * few by rank.
 */
import { formatPoint } from '../points'
import { type PlaceSuggestion, searchMapTilerPlaces, searchPhotonPlaces } from './geocoders'
import { normalizePlaceText, rankPlaces, type Wanted } from './ranking'

export const FEWEST_LETTERS = 3

/**
 * Five decimals are about a metre, so the same name at practically the same spot counts as one
 * place.
 */
const identityOf = ({ coords, label, shortLabel }: PlaceSuggestion) =>
  `${formatPoint(coords)}|${normalizePlaceText(label || shortLabel)}`

/** The places that a text may mean, from both geocoders. One that fails counts as having found nothing. */
export async function searchPlaces(
  text: string,
  { limit, ...near }: Omit<Wanted, 'query'> & { limit?: number } = {},
): Promise<PlaceSuggestion[]> {
  const query = text.trim()
  if (query.length < FEWEST_LETTERS) return []
  // A limit of 0 or none gives 5, one of 50 gives 10, and one of -2 gives 1.
  const most = Math.min(10, Math.max(1, limit || 5))
  const { proximity } = near
  // `Promise.all` rejects as soon as one search does, so each must turn its own failure into an
  // empty list. Both are asked for more than may be shown, to give the ranking a choice.
  const answers = await Promise.all([
    searchPhotonPlaces(query, { proximity, limit: Math.max(most, 8) }),
    searchMapTilerPlaces(query, { proximity, limit: Math.max(most, 6) }),
  ])
  const found = answers.flat()
  const identities = found.map(identityOf)
  // The first of equal places stays, so Photon's wins over MapTiler's.
  const distinct = found.filter((place, index) => identities.indexOf(identityOf(place)) === index)
  return rankPlaces(distinct, { query, ...near }).slice(0, most)
}
