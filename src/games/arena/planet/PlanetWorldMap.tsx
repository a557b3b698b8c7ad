/*
 * Shows the planet's surface for three tasks: founding a base, moving it, or picking a sector to
 * explore. The exported component decides only the frame: a full window when there is a way to
 * close, or in place when there is none. The inner one reads the map, then shows a failure, the
 * surface or a waiting text. A chosen cell goes straight to the caller in explore mode; in the
 * other two modes it is kept in state and a dialog asks for confirmation before anything is done.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import type { PlanetExploration, PlanetMapCell, Sector } from '../planetRecords'
import { WholeScreen } from '../play/WholeScreen'
import type { Fleet } from './journeys/fleet'
import type { MapMode } from './map/sectors'
import { Surface } from './map/Surface'
import { planetQueries } from './queries'
import { PlanetBiomes } from './vocabulary'

/**
 * Loaded apart from the map, as only settling and moving need it.
 */
const ConfirmSector = lazyPart(() => import('./map/ConfirmSector').then((m) => m.ConfirmSector))

const TITLES: Record<MapMode, string> = {
  settle: '🌍 ELIGE TU ASENTAMIENTO',
  move: '🛸 REUBICAR BASE',
  explore: '🛰️ MAPA PLANETARIO',
}
/**
 * One shared array, so that a map without explorations hands the surface the same value on each
 * render instead of a new empty list.
 */
const NO_EXPLORATIONS: PlanetExploration[] = []

interface WorldMapProps {
  mode: MapMode
  /** Undefined before the base is founded: there is nothing to go back to. */
  onClose?: () => void
  /**
   * Called in explore mode only. In the other modes a chosen cell opens the confirmation instead.
   */
  onExplore?: (sector: Sector) => void
  explorations?: PlanetExploration[]
  /** The sector to which an expedition is about to start. */
  sent?: Sector
  /**
   * Shown in the header in explore mode only; the other modes ignore it.
   */
  fleet?: Fleet
}

/** The planet's surface. Once there is a base, it fills the window. */
export function PlanetWorldMap(props: WorldMapProps) {
  const { onClose } = props
  // Without a way to close, the map stays in the page's flow, and the header leaves out its
  // button, too.
  if (!onClose) return <WorldMap {...props} />
  return (
    <WholeScreen onClose={onClose} className="flex flex-col p-3">
      <WorldMap {...props} />
    </WholeScreen>
  )
}

function WorldMap({ mode, onClose, onExplore, explorations, sent, fleet }: WorldMapProps) {
  const read = useQuery(planetQueries.map)
  // Kept apart from `isAsking`: closing the question leaves the cell in place, so the dialog still
  // has its contents while it closes. The cell's coordinates are the dialog's key, so another cell
  // starts with a fresh dialog.
  const [chosen, setChosen] = useState<PlanetMapCell>()
  const [isAsking, setIsAsking] = useState(false)
  // Asks for the dialog's code when the map appears rather than when the first cell is chosen.
  useEffect(() => ConfirmSector.preload(), [])
  const map = read.data
  const choose = (cell: PlanetMapCell) => {
    // Leaves before any state is set, so the confirmation never opens while exploring.
    if (mode === 'explore') return onExplore?.(cell)
    setChosen(cell)
    setIsAsking(true)
  }
  return (
    <div className="flex min-h-0 grow flex-col gap-3">
      <header className="flex flex-wrap items-center gap-x-6 gap-y-2">
        <div className="min-w-0 grow">
          <h1 className="text-section font-extrabold">{TITLES[mode]}</h1>
          <p className="text-note text-soft">
            {mode === 'settle' && 'Selecciona un sector para fundar tu base de operaciones'}
            {mode === 'move' && 'Elige un sector explorado para mover tu asentamiento'}
            {mode === 'explore' &&
              map &&
              `Sectores explorados: ${map.cells.filter(({ explored }) => explored).length} / 1800`}
          </p>
        </div>
        {onClose && (
          <Button look="quiet" className="sm:order-last" onClick={onClose}>
            CERRAR
          </Button>
        )}
        {mode === 'explore' && fleet && (
          <p className="flex w-full flex-wrap gap-x-4 text-note font-semibold sm:w-auto">
            <span>
              RADAR: {fleet.expeditions.length} / {fleet.radarLevel}
            </span>
            <span>
              VEHÍCULOS: {fleet.freeVehicles} / {fleet.vehicles}
            </span>
            <span className={cx(fleet.available > 0 ? 'text-[#4ade80]' : 'text-[#f87171]')}>
              {fleet.available > 0 ? `${fleet.available} DISPONIBLES` : 'SIN SLOTS'}
            </span>
          </p>
        )}
      </header>
      {hasFailed(read) ? (
        <ReadFailure read={read} failure="No pudimos leer el mapa de tu planeta" />
      ) : map ? (
        <Surface
          {...{ map, mode, sent }}
          explorations={explorations ?? NO_EXPLORATIONS}
          onChoose={choose}
        />
      ) : (
        <p role="status" className="grid grow place-content-center text-center text-soft">
          GENERANDO CARTOGRAFÍA PLANETARIA...
        </p>
      )}
      <ul aria-label="Biomas" className="flex flex-wrap gap-x-4 gap-y-1 text-note">
        {Object.values(PlanetBiomes).map(({ label, explored }) => (
          <li key={label} className="flex items-center gap-1.5">
            <span className="size-3 rounded-xs" style={{ background: explored }} />
            {label}
          </li>
        ))}
      </ul>
      <MountOnOpen isOpen={isAsking} onClose={() => setIsAsking(false)}>
        {chosen && (
          <ConfirmSector
            key={`${chosen.x},${chosen.y}`}
            cell={chosen}
            isOpen={isAsking}
            isMove={mode === 'move'}
            onClose={() => setIsAsking(false)}
            onDone={() => {
              // Closes the question first, then the whole map. Before the base is founded there is
              // no `onClose`, and only the question goes.
              setIsAsking(false)
              onClose?.()
            }}
          />
        )}
      </MountOnOpen>
    </div>
  )
}
