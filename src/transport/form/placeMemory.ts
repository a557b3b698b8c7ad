import { like, rowsOf, readKept, asText } from '@/core/kept'
import { writeStored } from '@/core/storage'
import { HERE } from '../locations'
import type { KnownPlace } from '../places/savedLocations'
import { type LoosePoint, pointText, validPoint } from '../points'
import type { LatLng, TransportLocation } from '../records'
import { type End, ENDS } from './ends'

const MOST_RECENT = 10
/** Names for the point of one moment. Chosen again, they lead nowhere. */
const STAND_INS = [HERE, ENDS.from.name, ENDS.to.name]

const recentKey = (end: End) => `tq_transport_${end}_suggestions`
/** The points of the recent texts, by text. */
const pointsKey = (end: End) => `tq_transport_${end}_points`
const lastKey = (end: End) => `tq_transport_last_${end}_location`

const filled = (texts: unknown[]) =>
  texts.flatMap((text) => (typeof text === 'string' && text.trim()) || [])

const tidy = (texts: unknown[]) =>
  [...new Set(filled(texts))].filter((text) => !STAND_INS.includes(text)).slice(0, MOST_RECENT)

export function readRecent(end: End): string[] {
  return tidy(readKept(recentKey(end), rowsOf(asText)) ?? [])
}

const readPoints = (end: End) =>
  readKept(pointsKey(end), like<Record<string, LoosePoint>>({})) ?? {}

export const recentPoint = (end: End, text: string): LatLng | null =>
  validPoint(readPoints(end)[text])

function keepRecent(end: End, texts: string[], points = readPoints(end)): string[] {
  writeStored(recentKey(end), texts)
  writeStored(pointsKey(end), Object.fromEntries(texts.map((kept) => [kept, points[kept]])))
  return texts
}

export function addRecent(end: End, text: string, point: LoosePoint): string[] {
  const points = { ...readPoints(end), ...(point && { [text.trim()]: point }) }
  return keepRecent(end, tidy([text, ...readRecent(end)]), points)
}

export function clearRecent(end: End): void {
  writeStored(recentKey(end), null)
  writeStored(pointsKey(end), null)
  // The last place is deleted, too: otherwise the next form begins with it, and it returns to the history.
  writeStored(lastKey(end), null)
}

export function readLastPlace(end: End): { text: string; point: LatLng } | null {
  const last = readKept(lastKey(end), like<Partial<TransportLocation>>({}))
  const point = validPoint(last?.coords)
  if (!point) return null
  const [text = ENDS[end].name] = filled([last?.label, last?.address])
  // "Here" was the position of that time, so its point is shown instead.
  return { text: text === HERE ? pointText(point) : text, point }
}

export const writeLastPlace = (end: End, text: string, coords: LatLng) =>
  writeStored(lastKey(end), { label: text || ENDS[end].name, coords })

/** Whether a text with its point is this place. */
export const isPlace = ({ label, coords }: KnownPlace, text: string, point: LatLng | null) =>
  text === label && point !== null && coords !== null && pointText(point) === pointText(coords)

/**
 * Applies a correction of a saved place, or its deletion, to the recent places: their names
 * must not lead to the old point.
 */
export function correctPlace(end: End, before: KnownPlace, now?: KnownPlace): string[] {
  const last = readLastPlace(end)
  if (last && isPlace(before, last.text, last.point)) {
    if (now?.coords) writeLastPlace(end, now.label, now.coords)
    else writeStored(lastKey(end), null)
  }
  const recent = readRecent(end)
  if (!isPlace(before, before.label, recentPoint(end, before.label))) return recent
  const others = keepRecent(
    end,
    recent.filter((text) => text !== before.label),
  )
  return now ? addRecent(end, now.label, now.coords) : others
}
