import { useState } from 'react'
import { type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import type { PlanetBuilding, PlanetState } from '../planetRecords'
import { BuildDialog } from './base/BuildDialog'
import { IdentityDialog } from './base/IdentityDialog'
import { PlanetGlossary } from './base/PlanetGlossary'
import { UpgradeDialog } from './base/UpgradeDialog'
import type { HeldItem } from './forge/forgeability'
import { ForgeDialog } from './forge/ForgeDialog'
import { ResearchDialog } from './forge/ResearchDialog'
import { InventoryDialog } from './goods/InventoryDialog'
import { MarketDialog } from './goods/MarketDialog'
import { SaleDialog } from './goods/SaleDialog'
import { SendDialog } from './goods/SendDialog'
import { EventsDialog } from './journeys/EventsDialog'
import { HistoryDialog } from './journeys/HistoryDialog'
import type { useInbox } from './journeys/useInbox'

export interface PlanetDialogNames {
  /** The slot. */
  build: number
  upgrade: PlanetBuilding
  identity: void
  glossary: void
  history: void
  events: void
  inventory: void
  sale: HeldItem
  send: HeldItem
  forge: void
  market: void
  research: void
  /** These two fill the whole window. */
  map: 'explore' | 'move'
  space: void
}

export function PlanetDialogs({
  dialogs,
  state,
  inbox,
  onPlace,
}: {
  dialogs: DialogPile<PlanetDialogNames>
  state: PlanetState
  inbox: ReturnType<typeof useInbox>
  /** A building of the inventory is to be put on a slot. */
  onPlace: (kit: HeldItem) => void
}) {
  // The next sale or gift begins with what was typed for the last one.
  const [price, setPrice] = useState('100')
  const [receiver, setReceiver] = useState('')
  return (
    <>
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
        {(control) => <HistoryDialog {...control} records={state.explorationHistory ?? []} />}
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
      <PiledDialog of={dialogs} name="forge">
        {(control) => <ForgeDialog {...control} state={state} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="research">
        {(control) => <ResearchDialog {...control} state={state} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="market">
        {(control) => <MarketDialog {...control} state={state} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="inventory">
        {(control) => (
          <InventoryDialog
            {...control}
            state={state}
            onPlace={(kit) => {
              control.onClose()
              onPlace(kit)
            }}
            onSell={(item) => dialogs.open('sale', item)}
            onSend={(item) => dialogs.open('send', item)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="sale">
        {(control, item) => <SaleDialog {...control} {...{ item, price }} onPrice={setPrice} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="send">
        {(control, item) => (
          <SendDialog {...control} {...{ item, receiver }} onReceiver={setReceiver} />
        )}
      </PiledDialog>
    </>
  )
}
