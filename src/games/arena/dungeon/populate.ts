import type { Point } from '../play/points'
import { createFoe, type Enemy, type FoeKind } from './foes'
import { distanceOf, type Ground } from './Ground'
import type { Layout, Room } from './layout'

const FIRST_KINDS: FoeKind[] = ['crawler', 'leaper']
const KINDS: FoeKind[] = [...FIRST_KINDS, 'spitter']

/** Three enemies in the first rooms, up to five in the last. */
const kindsOf = (room: number): FoeKind[] => {
  const kinds = room === 0 ? FIRST_KINDS : KINDS
  const count = Math.min(5, 3 + Math.floor(room / 2))
  return Array.from({ length: count }, (_, index) => kinds[index % kinds.length]!)
}

function freePlaces({ x, y, w, h }: Room, ground: Ground, foes: Enemy[]): Point[] {
  const places = Array.from({ length: w * h }, (_, index) => ({
    x: x + (index % w),
    y: y + Math.floor(index / w),
  }))
  return places.filter(
    (place) =>
      ground.isWalkable(place.x, place.y) && foes.every((foe) => distanceOf(foe, place) >= 1),
  )
}

/** The enemies in all rooms. A boss is in the last one, with its guards. */
export function populate(
  { rooms, entrance }: Pick<Layout, 'rooms' | 'entrance'>,
  ground: Ground,
  hasBoss: boolean,
  chance: () => number,
): Enemy[] {
  const foes: Enemy[] = []
  for (const [index, room] of rooms.entries()) {
    const kinds = kindsOf(index)
    if (hasBoss && index === rooms.length - 1) kinds.push('boss')
    for (const kind of kinds) {
      const places = freePlaces(room, ground, foes).toSorted(
        (a, b) => distanceOf(b, entrance) - distanceOf(a, entrance),
      )
      // Enemies of the first room begin in its third that is farthest from the entrance: a beginner
      // first looks around.
      const count = Math.ceil(places.length / (index === 0 ? 3 : 1))
      const place = places[Math.floor(chance() * count)] ?? room
      foes.push(createFoe(kind, { x: place.x, y: place.y }, index, chance))
    }
  }
  return foes
}
