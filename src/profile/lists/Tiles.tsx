/*
 * Turns a user's game statistics into pairs of label and count, and draws such pairs as a row of
 * tiles.
 */
import { formatCount } from '@/core/format'
import type { UserStats } from '../records'

/**
 * The label also serves as the React key, so it must be unique within one row of tiles.
 */
export type Tile = [label: string, count: number]

/**
 * Missing statistics count as 0.
 */
export const bingoTiles = ({ games }: UserStats): Tile[] => [
  ['Bingos Jugados', games?.bingo?.played ?? 0],
  ['Bingos Ganados', games?.bingo?.won ?? 0],
]

/** Counts side by side, each above its name. */
export const Tiles = ({ tiles }: { tiles: Tile[] }) => (
  <dl className="grid auto-cols-fr grid-flow-col gap-2">
    {tiles.map(([label, count]) => (
      <div
        key={label}
        className="flex flex-col-reverse justify-end rounded-card border border-line bg-panel px-2 py-3 text-center"
      >
        <dt className="text-note text-soft">{label}</dt>
        <dd className="text-title">{formatCount(count)}</dd>
      </div>
    ))}
  </dl>
)
