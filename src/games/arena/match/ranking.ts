import type { ArenaRating } from '../matchRecords'

/** On a light page, pale colours are mixed with the text's own. */
const readable = (colour: string) => `color-mix(in oklab, ${colour} 65%, var(--color-ink))`

/** An unknown tier has the text's own colour. */
export const TIER_COLOURS: Partial<Record<string, string>> = {
  Hierro: readable('#9ca3af'),
  Bronce: readable('#b45309'),
  Plata: readable('#94a3b8'),
  Oro: readable('#eab308'),
  Platino: readable('#06b6d4'),
  Diamante: readable('#a855f7'),
  Galactico: readable('#f43f5e'),
}

/** Kills for each death; without a death, the number of kills. */
export function ratioOf({
  total_kills,
  total_deaths,
}: Partial<Pick<ArenaRating, 'total_kills' | 'total_deaths'>>): string {
  if (total_deaths && total_deaths > 0) return ((total_kills ?? 0) / total_deaths).toFixed(2)
  return total_kills ? String(total_kills) : '0.00'
}
