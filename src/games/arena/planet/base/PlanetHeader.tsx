/*
 * Shows who and where the planet is, with its main figures, over a backdrop derived from the
 * planet. History, events and identity are opened by the caller. The one action done here is
 * maintenance, offered while the efficiency is below 1; once a newer state brings it back to 1,
 * the button and the warning colour go together.
 */
import { History, Mail } from 'lucide-react'
import { formatDecimals, formatPercent, formatShortAmount } from '@/core/format'
import type { PlanetState } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { payMaintenance } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { backdropOf } from './backdrop'

/**
 * The value must be one string. Callers therefore build it with a template: text mixed with an
 * expression in JSX would arrive as an array and fail the type check.
 */
const Figure = ({ name, warns, children }: { name: string; warns?: boolean; children: string }) => (
  <div>
    <dt className="text-[0.6875rem] whitespace-nowrap text-soft lg:text-note sideways:text-[0.625rem] sideways:tracking-tighter">
      {name}
    </dt>
    <dd className={cx('font-bold whitespace-nowrap lg:text-section', warns && 'text-coin')}>
      {children}
    </dd>
  </div>
)

/** The planet's name, its owner and its figures. */
export function PlanetHeader({
  state,
  unread,
  onHistory,
  onEvents,
  onIdentity,
}: {
  state: PlanetState
  /**
   * Only whether it is above 0 counts: a dot appears, and the button gets a description for screen
   * readers, as the dot has no text. The number itself isn't shown.
   */
  unread: number
  onHistory: () => void
  onEvents: () => void
  onIdentity: () => void
}) {
  // The defaults stand in for fields that are undefined, so the figures show 0. `efficiency` has
  // no default and must be there.
  const { planet, efficiency, coinsPerHour = 0, walletBalance = 0 } = state
  // Decides both the warning colour and the maintenance button: 0.85 shows both, 1 shows neither.
  const isWorn = efficiency < 1
  const maintain = usePlanetWrite({
    name: 'maintenance',
    send: payMaintenance,
    // Compares the state before the write with a newer one. The rise must be strict: an unchanged
    // efficiency doesn't count as done.
    hasHappened: (before, now) => now.efficiency > before.efficiency,
    failure: 'Error en mantenimiento',
    // The answer can be missing, and its message empty; the fixed text covers both.
    onSuccess: (answer) => window.alert(answer?.message || 'Mantenimiento completado'),
  })
  return (
    <header
      style={{ background: backdropOf(planet) }}
      className="relative -mx-4 flex flex-wrap items-end justify-between gap-x-10 gap-y-2 px-4 py-2 lg:mx-0 lg:rounded-card lg:py-3 sideways:mr-0 sideways:gap-y-1 sideways:py-1"
    >
      <div className="grid grow gap-1.5 lg:grow-0">
        <div className="flex items-center justify-between gap-4">
          <h1 className="text-title wrap-anywhere sideways:text-section">
            {planet.name.toUpperCase()}
          </h1>
          <span className="flex gap-2">
            <IconButton label="Historial" icon={<History />} onClick={onHistory} />
            <span className="relative">
              <IconButton
                label="Buzón de Eventos"
                icon={<Mail />}
                aria-description={unread > 0 ? 'Hay eventos sin leer' : undefined}
                onClick={onEvents}
              />
              {unread > 0 && (
                <span className="pointer-events-none absolute top-0 right-0 size-3 rounded-full bg-bad" />
              )}
            </span>
          </span>
        </div>
        <p className="flex flex-wrap items-center gap-2">
          <span className="rounded-full bg-veil/70 px-3 py-1 font-semibold">
            [{planet.settlement_x}, {planet.settlement_y}]
          </span>
          <button
            type="button"
            onClick={onIdentity}
            className="relative rounded-full bg-[#bfe3ff] px-3 py-1 font-bold text-[#0b2238] after:absolute after:-inset-2"
          >
            {(planet.settlement_biome || 'unknown').toUpperCase()}
          </button>
        </p>
      </div>
      <dl className="flex w-full justify-between gap-3 lg:w-auto lg:gap-8 sideways:gap-2">
        <Figure name="POTENCIA">{`${formatDecimals(coinsPerHour, 1)} H/s`}</Figure>
        <Figure name="EFICIENCIA" warns={isWorn}>
          {formatPercent(efficiency)}
        </Figure>
        <Figure name="PRODUCCIÓN">{`${formatDecimals(coinsPerHour, 1)}/h`}</Figure>
        <Figure name="BALANCE REAL">{`💰 ${formatShortAmount(walletBalance)}`}</Figure>
      </dl>
      {isWorn && (
        <Button
          size="small"
          isBusy={maintain.isRunning}
          onClick={() => void maintain.run()}
          // On a phone held sideways it is beside the way back: below, it moves the other buttons
          // off the screen.
          className="sideways:absolute sideways:right-0 sideways:bottom-full sideways:mb-3 sideways:px-2.5 sideways:text-note"
        >
          Mantenimiento (10 Fuegos)
        </Button>
      )}
    </header>
  )
}
