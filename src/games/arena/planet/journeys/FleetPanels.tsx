/*
 * Shows how much of the radar and the vehicles is in use, and lets the player claim expeditions
 * that ended or failed. The numbers come ready from `fleetOf`, while the state of each row is
 * worked out against a clock. Claiming goes through `usePlanetWrite`, and its result is told in an
 * alert. The panels let pointer events through to what lies behind them, except on the list, whose
 * buttons need them.
 */
import { useNow } from '@/core/dates/countdown'
import { sameId } from '@/core/wire'
import type { ClaimedExploration, PlanetExploration } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { claimExploration } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { capitalsOf } from '../vocabulary'
import { type Fleet, progressOf } from './fleet'

function tellResult(result: ClaimedExploration | undefined): void {
  // A claim can succeed without a result at hand, so the type allows undefined. The finds are
  // unknown then, and the message points to the history instead.
  if (!result) {
    window.alert('Expedición reclamada. Sus hallazgos están en el historial.')
  } else if (result.success) {
    // Each find becomes an amount and a name, so 5 of one key and 2 of another are joined as two
    // entries with a comma.
    const finds = result.rewards.map(({ key, amount }) => `${amount} ${capitalsOf(key)}`)
    window.alert(`¡Exploración exitosa! Hallazgos: ${finds.join(', ')}`)
  } else if (result.failed) window.alert(`EXPEDICIÓN FALLIDA: ${result.reason}`)
}

/** The running expeditions and the free vehicles. */
export function FleetPanels({ fleet }: { fleet: Fleet }) {
  // With radar level 3, 2 vehicles and 1 expedition, this shows RADAR (1/3), 1 DISP. and 1 / 2
  // vehicles. FULL means that nothing more can start, which is also the case without a working
  // radar.
  const { radarLevel, expeditions, available, vehicles, freeVehicles } = fleet
  return (
    <div className="pointer-events-none absolute inset-x-4 bottom-4 z-10 flex items-end justify-between gap-3">
      <div className="grid min-w-0 gap-0.5 rounded-field bg-veil/85 px-2 py-1">
        <p className="text-note text-soft">
          RADAR ({expeditions.length}/{radarLevel})
        </p>
        <p className={cx('font-bold', available > 0 ? 'text-good' : 'text-faint')}>
          {available > 0 ? `${available} DISP.` : 'FULL'}
        </p>
        {expeditions.length === 0 ? (
          <p className="text-note text-faint">Buscando señal...</p>
        ) : (
          <Expeditions list={expeditions} />
        )}
      </div>
      <div className="grid shrink-0 gap-0.5 rounded-field bg-veil/85 px-2 py-1 text-right">
        <p className="text-note text-soft">VEHÍCULOS</p>
        <p className="font-bold">
          🛰 {freeVehicles} / {vehicles}
        </p>
      </div>
    </div>
  )
}

function Expeditions({ list }: { list: PlanetExploration[] }) {
  // The clock ticks here and not in FleetPanels, so it runs only while there are expeditions and
  // redraws only their list. Each tick can turn a row from running to finished without a new read
  // of the state.
  const now = useNow(1000)
  // One write serves all rows, so while a claim runs, every other button is disabled as well.
  const claim = usePlanetWrite<PlanetExploration, ClaimedExploration>({
    name: 'return',
    send: ({ id }) => claimExploration(id),
    // A claimed expedition leaves the active ones, so its absence from the new state confirms the
    // claim. A state without that list counts as absence too.
    hasHappened: (_, { activeExplorations }, { id }) =>
      !activeExplorations?.some((one) => sameId(one.id, id)),
    failure: 'Error al reclamar resultados',
    onSuccess: tellResult,
  })
  return (
    <ul aria-label="Expediciones" className="pointer-events-auto grid gap-1">
      {list.map((expedition) => {
        // A failure wins over the clock: a failed expedition shows its button at once, even before
        // its end. That X makes the same claim as OK.
        const progress = progressOf(expedition, now)
        const hasFailed = progress === 'failed'
        return (
          <li
            key={expedition.id}
            className={cx(
              'flex items-center gap-2 font-semibold',
              hasFailed ? 'text-bad' : progress === 'finished' ? 'text-good' : 'text-soft',
            )}
          >
            [{expedition.target_x}, {expedition.target_y}] {hasFailed && '⚠ FALLÓ'}
            {progress === 'running' ? (
              <span
                role="img"
                aria-label="En camino"
                className="h-1 w-12 animate-pulse rounded-full bg-accent"
              />
            ) : (
              <button
                type="button"
                disabled={claim.isRunning}
                onClick={() => void claim.run(expedition)}
                className={cx(
                  'min-h-11 min-w-14 rounded-full font-extrabold text-on-accent disabled:opacity-50',
                  hasFailed ? 'bg-bad' : 'bg-good',
                )}
              >
                {hasFailed ? 'X' : 'OK'}
              </button>
            )}
          </li>
        )
      })}
    </ul>
  )
}
