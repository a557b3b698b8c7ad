/**
 * Sorts item keys into the market's tabs by the words they contain. Matching is by substring and
 * case-sensitive, so a word counts anywhere in the key.
 */
const containsAny = (key: string, words: string[]) => words.some((word) => key.includes(word))

const BUILDINGS = ['node', 'radar', 'power', 'factory', 'storage', 'research']
const FLEET = ['scout', 'satellite', 'robot', 'attack', 'defense']

/** What each tab of the planet's market shows. */
export const PlanetMarketTabs: { id: string; label: string; shows: (key: string) => boolean }[] = [
  { id: 'all', label: 'TODOS', shows: () => true },
  {
    id: 'buildings',
    label: 'EDIFICIOS',
    shows: (key) => key.includes('blueprint') && containsAny(key, BUILDINGS),
  },
  {
    id: 'fleet',
    label: 'FLOTA',
    shows: (key) => key.includes('blueprint') && containsAny(key, FLEET),
  },
  { id: 'materials', label: 'MATERIALES', shows: (key) => !key.includes('blueprint') },
]
