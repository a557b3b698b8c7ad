import type { PlanetState } from '@/games/arena/planetRecords'

const SIDE = 5
/** In board pixels: the inner margin, the side of a tile, and the gap between two. */
const MARGIN = 40
export const TILE = 168
const GAP = 20

export const SLOTS = Array.from({ length: SIDE * SIDE }, (_, place) => place + 1)

const columnOf = (slot: number) => (slot - 1) % SIDE
const rowOf = (slot: number) => Math.floor((slot - 1) / SIDE)

export const placeOf = (slot: number) => ({
  left: MARGIN + columnOf(slot) * (TILE + GAP),
  top: MARGIN + rowOf(slot) * (TILE + GAP),
})

/**
 * The order in which tiles cover each other. Slot 21 is nearest to the viewer, and covers the rest.
 */
export const depthOf = (slot: number) => SIDE + rowOf(slot) - columnOf(slot)

export const isBuiltOn = ({ buildings }: PlanetState, slot: number) =>
  Boolean(buildings?.some(({ placed_at_slot }) => placed_at_slot === slot))
