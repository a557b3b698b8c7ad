/*
 * Finds a route's line in values of many shapes and makes it fit to draw. `firstLine` walks
 * through nested values and leaves the choice to the function it is given: `findLineString` takes
 * a LineString as it is, while `drawableLine` also takes multiple lines and drops bad points.
 * `fetchRouteGeometry` gets a route from a price request, and `routeLineFeature` wraps a line for
 * the map.
 */
import { logFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { transportOperations } from '../operations'
import { type LoosePoint, toPoint } from '../points'
import type { RouteLine } from '../records'

type Shape = Record<string, unknown>

/**
 * Anything but an object becomes an empty one, so that reading its members gives undefined and
 * doesn't throw.
 */
const membersOf = (value: unknown): Shape =>
  typeof value === 'object' && value !== null ? (value as Shape) : {}

function fromJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/**
 * The order decides which line wins when a wrapper holds several. Absent members are harmless, as
 * `firstLine` gives null for them.
 */
function partsOf(shape: Shape): unknown[] {
  if (shape.type === 'Feature' && shape.geometry) return [shape.geometry]
  if (shape.type === 'FeatureCollection' && Array.isArray(shape.features)) return shape.features
  return [shape.geometry, shape.route, shape.routes, shape.features, shape.path]
}

/** The first line that `lineOf` accepts, depth first: routing services wrap their lines in many ways. */
function firstLine(value: unknown, lineOf: (shape: Shape) => RouteLine | null): RouteLine | null {
  if (typeof value === 'string') return firstLine(fromJson(value), lineOf)
  if (typeof value !== 'object' || value === null) return null
  let line = lineOf(value as Shape)
  for (const part of Array.isArray(value) ? value : partsOf(value as Shape)) {
    // The loop runs on after a find, but `??=` then searches no further, so the first line stays.
    line ??= firstLine(part, lineOf)
  }
  return line
}

/** The first LineString in a value, unchanged. */
export const findLineString = (value: unknown): RouteLine | null =>
  firstLine(value, (shape) =>
    shape.type === 'LineString' && Array.isArray(shape.coordinates)
      ? (shape as unknown as RouteLine)
      : null,
  )

/**
 * Invalid points are dropped, and a line needs two that remain. GeoJSON puts the longitude first,
 * hence the swap.
 */
function lineThrough(points: LoosePoint[]): RouteLine | null {
  const coordinates = points
    .flatMap((point) => toPoint(point) ?? [])
    .map(({ lat, lng }) => [lng, lat])
  return coordinates.length < 2 ? null : { type: 'LineString', coordinates }
}

function drawableLine({ type, coordinates, geometry, properties }: Shape): RouteLine | null {
  if (type === 'Feature') {
    // Some features carry their line among the properties; it is tried after the geometry.
    const kept = membersOf(properties)
    return firstLine([geometry, kept.geometry, kept.route], drawableLine)
  }
  if (!Array.isArray(coordinates)) return null
  const parts: unknown[][] =
    type === 'LineString' ? [coordinates] : type === 'MultiLineString' ? coordinates : []
  // Only one piece of a multiple line is drawn, the one with the most positions: of pieces with 2
  // and 3, the second.
  const [longest = []] = parts.filter(Array.isArray).toSorted((a, b) => b.length - a.length)
  return lineThrough(longest.filter(Array.isArray).map(([lng, lat]) => ({ lat, lng })))
}

export interface RouteFeature {
  type: 'Feature'
  properties: Record<string, never>
  geometry: RouteLine
}

/** What a map draws as the route: the value's line, or a straight one. */
export function routeLineFeature(
  routeGeometry: unknown,
  from: LoosePoint,
  to: LoosePoint,
): RouteFeature | null {
  const geometry = firstLine(routeGeometry, drawableLine) ?? lineThrough([from, to])
  return geometry && { type: 'Feature', properties: {}, geometry }
}

/**
 * The route's own distance goes before its summary's, and a text such as '3.2' counts as a number.
 * An unknown length sorts last. It isn't Infinity, because the difference of two infinities is
 * NaN, which gives no order.
 */
function lengthOf(route: unknown): number {
  const lengths = [route, membersOf(route).summary]
    .map(membersOf)
    .flatMap(({ distance_km, distanceKm }) => [distance_km, distanceKm])
  return lengths.flatMap((length) => toNumber(length, []))[0] ?? Number.MAX_VALUE
}

/**
 * All routes are sorted and then searched, so a shorter one without a line gives way to the next.
 */
export const pickShortestRouteGeometry = (routes: unknown): RouteLine | null =>
  Array.isArray(routes)
    ? findLineString(routes.toSorted((a, b) => lengthOf(a) - lengthOf(b)))
    : null

/** The route between two points, taken from a price request that orders nothing. */
export async function fetchRouteGeometry(
  origin: LoosePoint,
  destination: LoosePoint,
): Promise<RouteLine | null> {
  const [from, to] = [toPoint(origin), toPoint(destination)]
  if (!from || !to) return null
  try {
    const answer = await transportOperations.quote({
      from_location: { coords: from },
      to_location: { coords: to },
      kind: 'ride',
      vehicle_type: 'moto',
    })
    const reply = membersOf(answer)
    const quote = membersOf(reply.quote)
    // The most specific place comes first. The whole answer is searched last, and there the first
    // line wins, whatever its length.
    return (
      pickShortestRouteGeometry(quote.routes) ??
      pickShortestRouteGeometry(reply.routes) ??
      findLineString([quote.route, quote.routes, reply.route, reply.routes, answer])
    )
  } catch (error) {
    // A failed request gives null, just like an answer without a line.
    logFailure('[transportHelper] Error fetching route:', error)
    return null
  }
}
