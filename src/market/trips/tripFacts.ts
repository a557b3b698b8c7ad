import { storeClock } from '@/core/dates/venezuela'
import { toDate } from '@/core/format'
import { positive } from '@/core/numbers'
import { listOf } from '@/core/wire'
import type { TravelPlan } from '@/store/records'
import type { PublicTrip } from '../records'

export const planOf = (trip: PublicTrip): TravelPlan => trip.travel_plan_details ?? {}

/** The pictures from the first of three sources that has any. The first one is the cover. */
export const tripImages = (trip: PublicTrip): string[] =>
  [
    listOf(trip.image_urls),
    listOf(planOf(trip).gallery_urls),
    trip.image_url ? [trip.image_url] : [],
  ].find((images) => images.length > 0) ?? []

/** For example "12 feb." */
export const tripDay = (time: string | null | undefined): string | undefined =>
  toDate(storeClock(time))?.toLocaleDateString('es-VE', { day: 'numeric', month: 'short' })

export function durationOf({ duration_days }: TravelPlan): string | undefined {
  const days = positive(duration_days)
  return days ? `${days} ${days > 1 ? 'días' : 'día'}` : undefined
}

const INCLUDE_KEYWORDS = [
  ['vehicle', /transport|traslado|bus|lancha|boat/],
  ['outing', /dolphin|delfin|food|almuerzo|desayuno|merienda/],
  ['camera', /photo|foto/],
  ['firstAid', /firstaid|botiquin/],
  ['prize', /premio/],
  ['activity', /actividad|surprise|sorpresa|hidratacion|hielo/],
] as const

/** What an entry of "Incluye" is about, by the first keyword found in it. */
export const includeKindOf = (entry: string) =>
  INCLUDE_KEYWORDS.find(([, keywords]) => keywords.test(entry.toLowerCase()))?.[0] ?? 'other'
