/*
 * Shows three public counts as tiles whose numbers count up. Each figure goes from the stats query
 * through toNumber into a counter keyed by the raw figure, so a refetch that brings the same
 * number leaves its counter alone, while a changed one mounts a new counter. A failed read is
 * logged and shows no message.
 */
import { useQuery } from '@tanstack/react-query'
import { Flame, Gamepad2, Users } from 'lucide-react'
import { useEffect, useState } from 'react'
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { formatCount } from '@/core/format'
import { logFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { publicQueries } from '../queries'

const STEPS = 60
/**
 * Divided by STEPS this gives a tick about every 33 ms.
 */
const COUNT_MS = 2000

/** Counts up once; a new `key` makes it count again. */
function AnimatedCounter({ value }: { value: number }) {
  // With a value of zero or reduced motion the count begins at its last step, so no timer is
  // started.
  const [step, setStep] = useState(() => (value === 0 || prefersNoMotion() ? STEPS : 0))
  const isDone = step >= STEPS
  useEffect(() => {
    if (isDone) return
    const timer = setInterval(() => setStep((done) => done + 1), COUNT_MS / STEPS)
    return () => clearInterval(timer)
  }, [isDone])
  // The last step shows value itself, not a computed fraction. At step 15 of 60 a value of 1200
  // shows as 300.
  return formatCount(isDone ? value : (value * step) / STEPS)
}

/**
 * Shows only real figures: after a failed read the last ones stay, and before the first read there
 * is no row.
 */
export function LiveFigures() {
  const { data: stats, error } = useQuery({ ...publicQueries.stats, refetchInterval: 600_000 })
  useEffect(() => {
    if (error) logFailure('Error cargando stats:', error)
  }, [error])
  // The hooks have to stay above this return, because React needs the same hooks to run in the
  // same order on every render.
  if (!stats) return null
  const figures = [
    ['Jugadores Activos', stats.users?.active7Days, Users, 'text-accent'],
    ['Partidas Jugadas', stats.games?.playedLast30Days?.total, Gamepad2, 'text-good'],
    ['Fuegos en Circulación', stats.economy?.totalFiresCirculation, Flame, 'text-fire'],
  ] as const
  return (
    <ul
      aria-label="TarvoQOR en cifras"
      className="grid gap-3 pt-4 motion-safe:animate-rise motion-safe:[animation-delay:400ms] sm:grid-cols-3 lg:max-w-134 lg:pt-0"
    >
      {figures.map(([label, value, Icon, colour]) => (
        <li
          key={label}
          className="flex items-center gap-x-4 rounded-card border border-line bg-panel/90 px-4 py-3 sm:grid"
        >
          <Icon className={`size-5 sm:mb-2 ${colour}`} />
          <span className="flex-1 text-note text-soft sm:order-1">{label}</span>
          <span className="text-title max-sm:min-w-32 max-sm:text-right">
            <AnimatedCounter key={value} value={toNumber(value)} />
          </span>
        </li>
      ))}
    </ul>
  )
}
