import type { Team } from '../matchRecords'
import { TEAM_COLOURS } from './palette'

/** The places of the left team's fighters, for each team size. The first one leads. */
const PLACES: Record<number, [x: number, y: number][]> = {
  1: [[42, 50]],
  3: [
    [46, 50],
    [26, 26],
    [26, 74],
  ],
  5: [
    [48, 50],
    [32, 30],
    [32, 70],
    [14, 12],
    [14, 88],
  ],
}

function Fighter({ team, x, y }: { team: Team; x: number; y: number }) {
  const colour = TEAM_COLOURS[team]
  const side = team === 1 ? 1 : -1
  return (
    <g transform={`translate(${x} ${y})`}>
      <circle r="15" fill={colour} opacity=".12" />
      <path d={`M0 0H${side * 14}`} stroke={colour} strokeWidth="4" strokeLinecap="round" />
      <circle r="8" fill={colour} fillOpacity=".45" stroke={colour} strokeWidth="2" />
      <circle r="3.2" fill="#0a0f1a" />
    </g>
  )
}

/** The fewer fighters there are, the closer the view. */
const VIEWS: Record<number, string> = { 1: '20 14 100 72', 3: '7 5 126 90', 5: '0 0 140 100' }

/** Both teams, facing each other. */
export function TeamsPicture({ size, className }: { size: number; className?: string }) {
  return (
    <svg viewBox={VIEWS[size]} aria-hidden className={className}>
      {PLACES[size]!.map(([x, y]) => (
        <g key={`${x} ${y}`}>
          <Fighter team={1} x={x} y={y} />
          <Fighter team={2} x={140 - x} y={y} />
        </g>
      ))}
    </svg>
  )
}
