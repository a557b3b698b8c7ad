/*
 * Turns the plan's figures into four bars and a ring. It calculates no totals of the plan:
 * `figuresOf` has counted them, and this code just scales them for drawing. The ring shows the
 * share of complete challenge days.
 */
import { Card } from '@/ui/Card'
import type { PlanFigures } from './plan'

/**
 * The circumference of the ring, 2π × 88, where 88 is the radius in `Ring`. The two must change
 * together, or a rate of 100 would no longer close the circle exactly.
 */
const RING_LENGTH = 552.92

export function MetricsTab({ figures }: { figures: PlanFigures }) {
  return (
    <div className="grid gap-4 md:grid-cols-[3fr_2fr]">
      <Card className="grid content-between gap-5 sm:p-6">
        <h3 className="text-section">Resumen de Actividad</h3>
        <Bar label="Tareas Semanales" current={figures.tasksDone} total={figures.tasksTotal} />
        <Bar label="Reto 20 Días" current={figures.daysComplete} total={20} />
        <Bar label="Reels Publicados" current={figures.reels} total={16} />
        <Bar label="Carruseles" current={figures.carousels} total={4} />
      </Card>
      <Card className="grid content-center justify-items-center gap-4 text-center sm:p-6">
        <Ring rate={figures.challengeRate} />
        <p className="max-w-64 text-soft">
          Tu consistencia es la clave del crecimiento orgánico. ¡Sigue así!
        </p>
      </Card>
    </div>
  )
}

function Bar({ label, current, total }: { label: string; current: number; total: number }) {
  // A percentage from 0 to 100: 5 of 20 gives 25. A total of 0, as with an empty agenda, gives 0
  // instead of `NaN`, and the cap keeps the fill inside its track.
  const filled = total ? Math.min((100 * current) / total, 100) : 0
  const count = `${current} / ${total}`
  return (
    <div role="progressbar" aria-label={label} aria-valuenow={filled} aria-valuetext={count}>
      <div className="mb-2 flex justify-between gap-3">
        <span className="text-soft">{label}</span>
        <span className="font-bold">{count}</span>
      </div>
      <div className="h-2 rounded-full bg-line">
        <div className="h-full rounded-full bg-accent" style={{ width: `${filled}%` }} />
      </div>
    </div>
  )
}

function Ring({ rate }: { rate: number }) {
  // Shared by the track and the arc so that they overlap exactly. With a 12-wide stroke the outer
  // edge lies at 88 + 6 = 94, inside the 96 from the centre to the edge of the view box.
  const circle = { cx: 96, cy: 96, r: 88, fill: 'none', strokeWidth: 12 }
  return (
    <div className="relative grid size-48 place-content-center">
      <svg aria-hidden viewBox="0 0 192 192" className="absolute inset-0 -rotate-90">
        <circle {...circle} className="stroke-line" />
        <circle
          {...circle}
          className="stroke-accent"
          strokeDasharray={RING_LENGTH}
          strokeDashoffset={RING_LENGTH * (1 - rate / 100)}
        />
      </svg>
      <span className="text-figure">{rate}%</span>
      <span className="text-soft">Reto OK</span>
    </div>
  )
}
