/*
 * Paints the map in two passes over the same cells: filled squares for the ground, then the base
 * and outlines for the lights. Positions come from a cell's index but reach and scans from its
 * coordinates, so the cells must be in row order for both to agree. Neither pass clears the canvas
 * first.
 */
import type { PlanetMap } from '@/games/arena/planetRecords'
import { biomeLook } from '../vocabulary'
import { cornerOf, explorableSectors, keyOf, type MapMode, scannedSectors, SQUARE } from './sectors'

const CYAN = '#00f2ff'

/** The known part of the planet. It is drawn once for each answer, and then only scrolled. */
export function drawSurface(context: CanvasRenderingContext2D, map: PlanetMap, mode: MapMode) {
  // Empty when settling, so sectors that aren't explored share the strength 0.6.
  const explorable = mode === 'settle' ? new Set() : explorableSectors(map.cells)
  for (const [place, cell] of map.cells.entries()) {
    const { left, top } = cornerOf(place)
    const { dim, explored } = biomeLook(cell.biome)
    const isReached = cell.explored
    const strength = isReached
      ? 1
      : explorable.has(keyOf(cell))
        ? 0.7
        : mode === 'settle'
          ? 0.6
          : 0.35
    context.globalAlpha = strength
    context.fillStyle = isReached ? explored : dim
    context.fillRect(left, top, SQUARE, SQUARE)
    const { exploration_progress: progress } = cell
    if (isReached && progress !== undefined && progress < 100) {
      context.fillStyle = CYAN
      // A bar along the lower edge: progress 40 is 14 * 40 / 100 = 5.6 pixels wide.
      context.fillRect(left, top + SQUARE - 3, (SQUARE * progress) / 100, 3)
    }
  }
  context.globalAlpha = 1
}

/**
 * The pulsing lights above the surface: the base, the sectors within reach, and those being
 * scanned.
 */
export function drawLights(
  context: CanvasRenderingContext2D,
  map: PlanetMap,
  mode: MapMode,
  scanned: ReturnType<typeof scannedSectors>,
) {
  const explorable = mode === 'settle' ? new Set() : explorableSectors(map.cells)
  for (const [place, cell] of map.cells.entries()) {
    const { left, top } = cornerOf(place)
    // Without a settlement no cell matches, and no base is drawn.
    const isBase = cell.x === map.settlementX && cell.y === map.settlementY
    const isScanned = scanned.has(keyOf(cell))
    if (isBase) {
      context.fillStyle = CYAN
      context.fillRect(left, top, SQUARE, SQUARE)
      context.fillStyle = '#04222b'
      context.font = '12px sans-serif'
      context.textAlign = 'center'
      context.textBaseline = 'middle'
      context.fillText('⬟', left + SQUARE / 2, top + SQUARE / 2 + 1)
    } else if (isScanned || explorable.has(keyOf(cell))) {
      context.strokeStyle = CYAN
      context.lineWidth = isScanned ? 3 : 1.5
      // A stroke is centred on its path. Moving it in by half its width, 1.5 for a scanned sector,
      // keeps it inside the square.
      const edge = context.lineWidth / 2
      context.strokeRect(left + edge, top + edge, SQUARE - 2 * edge, SQUARE - 2 * edge)
    }
  }
}
