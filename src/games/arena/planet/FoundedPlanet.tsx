import { X } from 'lucide-react'
import { useState } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { IconButton } from '@/ui/IconButton'
import type { PlanetBuilding, PlanetState, Sector } from '../planetRecords'
import { PlanetPicture } from './art/PlanetPicture'
import { backdropOf, skyOf } from './base/backdrop'
import { BuildDialog, isBuiltOn } from './base/BuildDialog'
import { IdentityDialog } from './base/IdentityDialog'
import { PlanetFooter } from './base/PlanetFooter'
import { PlanetGlossary } from './base/PlanetGlossary'
import { PlanetHeader } from './base/PlanetHeader'
import { moodOf } from './base/production'
import { StoragePanel } from './base/StoragePanel'
import { UpgradeDialog } from './base/UpgradeDialog'
import { Board } from './Board'
import { deployBuilding, repairBuilding, startExploration } from './calls'
import { EventsDialog } from './journeys/EventsDialog'
import { fleetOf } from './journeys/fleet'
import { FleetPanels } from './journeys/FleetPanels'
import { HistoryDialog } from './journeys/HistoryDialog'
import { useInbox } from './journeys/useInbox'
import { useReturn } from './journeys/useReturn'
import { PlanetWorldMap } from './PlanetWorldMap'
import { usePlanetWrite } from './usePlanetWrite'
import { capitalsOf } from './vocabulary'

/** A building of the inventory that waits for its slot. */
interface Kit {
  id: WireId
  item_key: string
}

interface Dialogs {
  build: number
  upgrade: PlanetBuilding
  identity: void
  glossary: void
  history: void
  events: void
  map: 'explore' | 'move'
}

export function FoundedPlanet({
  state,
  readAt,
  onReturn,
  onDefend,
}: {
  state: PlanetState
  readAt: number
  onReturn: () => void
  onDefend: () => void
}) {
  const dialogs = useDialogPile<Dialogs>()
  const inbox = useInbox()
  const [kit, setKit] = useState<Kit>()
  const countdown = useReturn(state, readAt, onReturn)
  const { planet, buildings = [], activeExplorations = [], explorationHistory = [] } = state
  const fleet = fleetOf(state)

  const deploy = usePlanetWrite<{ kit: Kit; slot: number }>({
    send: (input) => deployBuilding(input.kit.id, input.slot),
    hasHappened: (_, now, { slot }) => isBuiltOn(now, slot),
    failure: 'Error al desplegar edificio',
    onSuccess: () => setKit(undefined),
  })
  const healthOf = ({ buildings: all }: PlanetState, { id }: PlanetBuilding) =>
    all?.find((one) => sameId(one.id, id))?.current_hp ?? 0
  const repair = usePlanetWrite<PlanetBuilding, Awaited<ReturnType<typeof repairBuilding>>>({
    send: ({ id }) => repairBuilding(id),
    hasHappened: (before, now, building) => healthOf(now, building) > healthOf(before, building),
    failure: 'Error al reparar',
    onSuccess: (answer) => answer?.message && window.alert(answer.message),
  })
  const explore = usePlanetWrite<Sector>({
    send: startExploration,
    hasHappened: (_, now, { x, y }) =>
      Boolean(now.activeExplorations?.some((one) => one.target_x === x && one.target_y === y)),
    failure: 'Error al iniciar escaneo',
    onSuccess: () => dialogs.close('map'),
  })

  return (
    <>
      <div className="fixed inset-0 -z-10 overflow-hidden" style={{ background: skyOf(planet) }}>
        <PlanetPicture
          biome={planet.settlement_biome}
          className="absolute top-14 -right-10 block size-48 opacity-70 lg:right-[12%] lg:size-64"
        />
      </div>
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
      {kit && (
        <p
          role="status"
          className="flex items-center justify-between gap-2 rounded-card border border-[#00f2ff] bg-veil/80 py-1 pr-1 pl-4 font-semibold"
        >
          MODO CONSTRUCCIÓN: SELECCIONA UN SLOT VACÍO PARA {capitalsOf(kit.item_key)}
          <IconButton isPlain label="Cancelar" icon={<X />} onClick={() => setKit(undefined)} />
        </p>
      )}
      <div className="relative -mx-3 -my-3 flex min-h-64 grow flex-col sm:mx-0">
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
      </div>
      <footer
        style={{ background: backdropOf(planet) }}
        className="-mx-3 grid gap-2 px-3 py-2 sm:mx-0 sm:rounded-card sm:px-5 sm:py-4"
      >
        <StoragePanel {...{ state, readAt }} />
        <PlanetFooter
          countdown={countdown}
          onDefend={onDefend}
          onExplore={() => dialogs.open('map', 'explore')}
          onAttack={() => undefined}
          onInventory={() => undefined}
          onForge={() => undefined}
          onMarket={() => undefined}
          onResearch={() => undefined}
        />
      </footer>

      <PiledDialog of={dialogs} name="build">
        {(control, slot) => <BuildDialog {...control} slot={slot} balance={state.walletBalance} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="upgrade">
        {(control, building) => <UpgradeDialog {...control} {...{ building, state }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="identity">
        {(control) => (
          <IdentityDialog
            {...control}
            state={state}
            onMap={() => dialogs.open('map', 'explore')}
            onGlossary={() => dialogs.open('glossary')}
            onMove={() => dialogs.replace('identity', 'map', 'move')}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="glossary">
        {(control) => <PlanetGlossary {...control} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="history">
        {(control) => <HistoryDialog {...control} records={explorationHistory} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="events">
        {({ isOpen, onClose }) => (
          <EventsDialog
            isOpen={isOpen}
            read={inbox.read}
            onClose={() => {
              onClose()
              void inbox.markRead()
            }}
          />
        )}
      </PiledDialog>
      {dialogs.isOpen('map') && (
        <PlanetWorldMap
          mode={dialogs.last.map?.payload ?? 'explore'}
          onClose={() => dialogs.close('map')}
          onExplore={(sector) => void explore.run(sector)}
          explorations={activeExplorations}
          fleet={fleet}
        />
      )}
    </>
  )
}
