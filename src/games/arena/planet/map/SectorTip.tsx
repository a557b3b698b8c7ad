/*
 * Describes one sector in a small box next to it. The box is fixed to the window and ignores the
 * pointer, so it never takes a click from the map below. What it tells depends on the sector and
 * the mode: resources need an explored sector, and the biome's bonus appears only when settling.
 */
import type { PlanetMapCell } from '@/games/arena/planetRecords'
import { biomeLook } from '../vocabulary'
import { type MapMode, SQUARE } from './sectors'

/**
 * A difficulty of 3 gives ⬟⬟⬟⬡⬡, and 7 gives seven filled marks and no empty ones. `repeat` throws
 * on a negative count, hence the lower bound of 0.
 */
export const difficultyMarks = (difficulty: number) =>
  '⬟'.repeat(difficulty) + '⬡'.repeat(Math.max(0, 5 - difficulty))

const WIDTH = 176
const GAP = 8

/** The facts about a sector, beside it. `left` and `top` are the sector's corner in the window. */
export function SectorTip({
  cell,
  left,
  top,
  mode,
  hint,
}: {
  cell: PlanetMapCell
  left: number
  top: number
  mode: MapMode
  hint?: string
}) {
  const { label, explored: colour, bonus } = biomeLook(cell.biome)
  // An undefined progress hides the bar, while 0 still shows an empty one.
  const { exploration_progress: progress, resources } = cell
  const beside = left + SQUARE + GAP
  // In a window 1000 wide, a box starting at 850 would end at 1026, so it moves to the sector's
  // other side, at `left` - 184.
  const fits = beside + WIDTH <= window.innerWidth
  return (
    <div
      role="status"
      style={{ left: fits ? beside : left - GAP - WIDTH, top, width: WIDTH }}
      className="pointer-events-none fixed z-10 grid gap-1 rounded-field border border-line bg-panel p-3 text-note shadow-xl"
    >
      <span
        className="justify-self-start rounded-full px-2 py-0.5 font-bold"
        style={{ background: colour }}
      >
        {label}
      </span>
      <span className="font-semibold">
        Sector [{cell.x}, {cell.y}]
      </span>
      <span>Dificultad: {difficultyMarks(cell.difficulty)}</span>
      {cell.explored && resources?.length ? <span>Recursos: {resources.join(', ')}</span> : null}
      {progress !== undefined && (
        <>
          <span className="flex justify-between gap-2">
            EXPLORACIÓN <b>{progress}%</b>
          </span>
          <span className="h-1 overflow-hidden rounded-full bg-line">
            <span className="block h-full bg-accent" style={{ width: `${progress}%` }} />
          </span>
          {progress < 100 && (
            <span className="text-soft">Requiere más escaneos para completar</span>
          )}
        </>
      )}
      {mode === 'settle' && <span className="text-coin">{bonus}</span>}
      {hint && <b className="text-accent">{hint}</b>}
    </div>
  )
}
