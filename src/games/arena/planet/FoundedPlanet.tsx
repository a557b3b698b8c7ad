/*
 * Lays out the main screen of a settled planet and owns what its parts share: the pile of open
 * dialogs, the inbox, the building kit in hand and the three writes that start here. The planet's
 * state comes from the parent and is passed down; nothing here changes it locally. A kit chosen in
 * the inventory comes back through `onPlace`, turns the board to placing, and is spent by a press
 * on an empty slot. Each write also has a test that tells from the planet's state whether it took
 * effect.
 */
import { X } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { useDialogPile } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { IconButton } from '@/ui/IconButton'
import type { PlanetBuilding, PlanetState, Sector } from '../planetRecords'
import { PlanetPicture } from './art/PlanetPicture'
import { backdropOf, skyOf } from './base/backdrop'
import { PlanetFooter } from './base/PlanetFooter'
import { PlanetHeader } from './base/PlanetHeader'
import { moodOf } from './base/production'
import { isBuiltOn } from './base/slots'
import { StoragePanel } from './base/StoragePanel'
import { Board } from './Board'
import { deployBuilding, repairBuilding, startExploration } from './calls'
import type { HeldItem } from './forge/forgeability'
import { fleetOf } from './journeys/fleet'
import { FleetPanels } from './journeys/FleetPanels'
import { useInbox } from './journeys/useInbox'
import { type PlanetDialogNames, PlanetDialogs } from './PlanetDialogs'
import { PlanetWorldMap } from './PlanetWorldMap'
import { usePlanetWrite } from './usePlanetWrite'
import { capitalsOf } from './vocabulary'

/**
 * The building's HP in the given state, looked up by id since each read brings new objects. A
 * building that isn't in the state counts as 0.
 */
const healthOf = ({ buildings }: PlanetState, { id }: PlanetBuilding) =>
  buildings?.find((one) => sameId(one.id, id))?.current_hp ?? 0

/** A planet with a base: its figures at the top, the board, and the buttons to its other parts. */
export function FoundedPlanet({
  state,
  readAt,
  onReturn,
  onDefend,
}: {
  state: PlanetState
  /**
   * When the state was read, in milliseconds since the epoch, as the query reports it. Parts that
   * show figures changing over time need it together with `state`.
   */
  readAt: number
  /** Called when an expedition is back. */
  onReturn: () => void
  onDefend: () => void
}) {
  // Shared with PlanetDialogs, which renders most of the dialogs; the world map is rendered below
  // from the same pile.
  const dialogs = useDialogPile<PlanetDialogNames>()
  const inbox = useInbox()
  // The kit waiting for a slot. While it is set the board is in placing mode, and a press on an
  // empty slot deploys it instead of opening the build dialog.
  const [kit, setKit] = useState<HeldItem>()
  const { planet } = state
  // The state may come without these lists; empty ones keep the parts below free of checks.
  const buildings = state.buildings ?? []
  const activeExplorations = state.activeExplorations ?? []
  const fleet = fleetOf(state)

  // The slot travels with the kit in the input, so the test below can look for a building on
  // exactly that slot.
  const deploy = usePlanetWrite<{ kit: HeldItem; slot: number }>({
    name: 'deploy',
    send: (input) => deployBuilding(input.kit.id, input.slot),
    hasHappened: (_, now, { slot }) => isBuiltOn(now, slot),
    failure: 'Error al desplegar edificio',
    // The kit is dropped on success and not at the press, so after a failure the player can press
    // a slot again without going back to the inventory.
    onSuccess: () => setKit(undefined),
  })
  const repair = usePlanetWrite<PlanetBuilding, Awaited<ReturnType<typeof repairBuilding>>>({
    name: 'repair',
    send: ({ id }) => repairBuilding(id),
    // Compares two states, as a damaged building is there before and after. HP going from 40 to
    // 100 counts as repaired; 40 and 40 doesn't, nor does a building missing from both, as 0 isn't
    // above 0.
    hasHappened: (before, now, building) => healthOf(now, building) > healthOf(before, building),
    failure: 'Error al reparar',
    // The answer or its message may be missing, and then no alert is shown.
    onSuccess: (answer) => answer?.message && window.alert(answer.message),
  })
  const explore = usePlanetWrite<Sector>({
    name: 'explore',
    send: startExploration,
    // An exploration is recognised by its target's coordinates, as the sector pressed carries no
    // id of the new exploration. A state without the list counts as not started.
    hasHappened: (_, now, { x, y }) =>
      Boolean(now.activeExplorations?.some((one) => one.target_x === x && one.target_y === y)),
    failure: 'Error al iniciar escaneo',
    // The map stays open until the exploration has started, so a failure leaves the player where
    // another sector can be chosen.
    onSuccess: () => dialogs.close('map'),
  })
  // The sector last pressed. It is never cleared, but the map receives it only while the write
  // runs, so an old one doesn't show.
  const [sent, setSent] = useState<Sector>()

  return (
    <>
      <div className="fixed inset-0 -z-10 overflow-hidden" style={{ background: skyOf(planet) }}>
        <PlanetPicture
          biome={planet.settlement_biome}
          className="absolute top-14 -right-10 block size-48 opacity-70 lg:right-[12%] lg:size-64"
        />
      </div>
      <div className="flex grow flex-col gap-3 sideways:grid sideways:grid-cols-2 sideways:grid-rows-[auto_1fr_auto] sideways:gap-y-0">
        <PlanetHeader
          state={state}
          unread={inbox.unread}
          onHistory={() => dialogs.open('history')}
          onEvents={() => {
            inbox.look()
            dialogs.open('events')
          }}
          onIdentity={() => dialogs.open('identity')}
        />
        <div className="relative -mx-4 -my-3 flex min-h-40 grow flex-col lg:mx-0 sideways:col-start-2 sideways:row-span-2 sideways:row-start-1 sideways:-mt-14 sideways:mr-0 sideways:mb-0 sideways:ml-0">
          <Board
            buildings={buildings}
            mood={moodOf(state)}
            isPlacing={Boolean(kit)}
            onBuilding={(building) => dialogs.open('upgrade', building)}
            onEmptySlot={(slot) =>
              kit ? void deploy.run({ kit, slot }) : dialogs.open('build', slot)
            }
            onRepair={(building) => void repair.run(building)}
            isRepairing={repair.isRunning}
          />
          <FleetPanels fleet={fleet} />
          {kit && (
            <p
              role="status"
              className="absolute inset-x-4 top-4 z-10 flex items-center justify-between gap-2 rounded-card border border-[#00f2ff] bg-veil/80 py-1 pr-1 pl-4 font-semibold"
            >
              MODO CONSTRUCCIÓN: SELECCIONA UN SLOT VACÍO PARA {capitalsOf(kit.item_key)}
              <IconButton isPlain label="Cancelar" icon={<X />} onClick={() => setKit(undefined)} />
            </p>
          )}
        </div>
        {/* On a phone held sideways its two parts are separate: the buttons fill the whole width
            below. */}
        <footer
          style={{ '--backdrop': backdropOf(planet) } as CSSProperties}
          className="-mx-4 grid content-start gap-2 px-4 py-2 [background:var(--backdrop)] lg:mx-0 lg:rounded-card lg:py-4 sideways:contents"
        >
          <div className="sideways:-ml-4 sideways:px-4 sideways:py-1 sideways:[background:var(--backdrop)]">
            <StoragePanel {...{ state, readAt }} />
          </div>
          <div className="sideways:col-span-2 sideways:-mx-4 sideways:px-4 sideways:py-1 sideways:[background:var(--backdrop)]">
            <PlanetFooter
              {...{ state, readAt, onReturn }}
              onDefend={onDefend}
              onExplore={() => dialogs.open('map', 'explore')}
              onAttack={() => dialogs.open('space')}
              onInventory={() => dialogs.open('inventory')}
              onForge={() => dialogs.open('forge')}
              onMarket={() => dialogs.open('market')}
              onResearch={() => dialogs.open('research')}
            />
          </div>
        </footer>
      </div>
      <PlanetDialogs {...{ dialogs, state, inbox }} onPlace={setKit} />
      {dialogs.isOpen('map') && (
        <PlanetWorldMap
          mode={dialogs.last.map?.payload ?? 'explore'}
          onClose={() => dialogs.close('map')}
          onExplore={(sector) => {
            // `isRunning` alone doesn't tell which sector is being sent, so it is noted before the
            // write starts.
            setSent(sector)
            void explore.run(sector)
          }}
          explorations={activeExplorations}
          sent={explore.isRunning ? sent : undefined}
          fleet={fleet}
        />
      )}
    </>
  )
}
