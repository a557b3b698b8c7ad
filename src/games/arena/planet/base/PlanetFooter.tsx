/*
 * Lists the planet's seven sections as buttons and leaves opening them to the caller. The map
 * button doubles as a clock: while an expedition is under way, its label carries the countdown. A
 * player who can send a vehicle but has never done so gets a hint above the buttons.
 */
import {
  Box,
  FlaskConical,
  Hammer,
  type LucideIcon,
  Map,
  Rocket,
  Shield,
  Store,
} from 'lucide-react'
import type { PlanetState } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { fleetOf } from '../journeys/fleet'
import { useReturn } from '../journeys/useReturn'

interface Section {
  label: string
  icon: LucideIcon
  onOpen: () => void
  /**
   * A text colour class. Without it, the button keeps the inherited colour.
   */
  colour?: string
}

/** The buttons to the planet's other parts. */
export function PlanetFooter({
  state,
  readAt,
  onReturn,
  ...open
}: {
  state: PlanetState
  readAt: number
  /** Called when an expedition is back. */
  onReturn: () => void
  onDefend: () => void
  onExplore: () => void
  onAttack: () => void
  onInventory: () => void
  onForge: () => void
  onMarket: () => void
  onResearch: () => void
}) {
  // Must run on each render, as it gives both the label's countdown and the call to `onReturn`. An
  // empty result means that the button reads EXPLORAR.
  const countdown = useReturn(state, readAt, onReturn)
  const { available, expeditions } = fleetOf(state)
  // Needs a free slot and no trace of an expedition, running or past. One available, none running
  // and no history gives 0, so the hint shows; a single past expedition already hides it. A
  // missing history counts as empty.
  const isFirst =
    available > 0 && expeditions.length + (state.explorationHistory?.length ?? 0) === 0
  // The number of entries matters to the layout: on the narrow grid of four columns the last
  // button takes two cells, so 7 buttons fill 8 cells, two whole rows. The order is fixed, so the
  // place serves as key; the label wouldn't do, as it changes with the countdown and would replace
  // the button at each change.
  const sections: Section[] = [
    { label: 'MODIFICAR DEFENSAS (TD)', icon: Shield, onOpen: open.onDefend },
    {
      label: countdown ? `MAPA (ESCANEANDO: ${countdown})` : 'EXPLORAR',
      icon: Map,
      onOpen: open.onExplore,
    },
    { label: 'ATACAR (PVP)', icon: Rocket, onOpen: open.onAttack, colour: 'text-[#ff7a45]' },
    { label: 'INVENTARIO', icon: Box, onOpen: open.onInventory },
    { label: 'LA FORJA', icon: Hammer, onOpen: open.onForge },
    { label: 'MERCADO NFT', icon: Store, onOpen: open.onMarket, colour: 'text-coin' },
    { label: 'INVESTIGACIÓN', icon: FlaskConical, onOpen: open.onResearch },
  ]
  return (
    <>
      {isFirst && (
        <p className="mb-2 text-center sideways:mb-0 font-semibold text-accent">
          Envía tu vehículo: toca EXPLORAR
        </p>
      )}
      <nav
        aria-label="Planeta"
        className="grid grid-cols-4 gap-1.5 lg:grid-cols-7 sideways:grid-cols-7"
      >
        {sections.map(({ label, icon: Icon, onOpen, colour }, place) => (
          <button
            key={place}
            type="button"
            onClick={onOpen}
            className={cx(
              'grid min-h-14 sideways:min-h-12 last:col-span-2 lg:last:col-span-1 sideways:last:col-span-1 content-center justify-items-center gap-1 rounded-field border border-line bg-veil/60 p-1 text-center text-[0.625rem] leading-tight max-[23rem]:text-[0.5625rem] lg:text-note font-bold transition-colors duration-150 hover:border-faint',
              colour,
            )}
          >
            <Icon className="size-5" />
            {label}
          </button>
        ))}
      </nav>
    </>
  )
}
