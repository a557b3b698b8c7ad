/*
 * Connects each dialog of the planet screen to its name in a shared pile, which the parent owns
 * and also opens dialogs on. Opening a name with a payload hands that payload to the dialog's
 * render function, next to the controls for closing it. Dialogs lead on to others through the same
 * pile: the inventory to a sale or a gift, the market to a purchase, the identity to the map. The
 * code of each dialog is split off and preloaded after the first render.
 */
import { useEffect, useState } from 'react'
import { type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { ItemListing } from '../itemRecords'
import type { PlanetBuilding, PlanetState } from '../planetRecords'
import type { HeldItem } from './forge/forgeability'
import type { useInbox } from './journeys/useInbox'

// Loaded right after the base is shown, so that no press waits for them.
const BuildDialog = lazyPart(() => import('./base/BuildDialog').then((m) => m.BuildDialog))
const UpgradeDialog = lazyPart(() => import('./base/UpgradeDialog').then((m) => m.UpgradeDialog))
const IdentityDialog = lazyPart(() => import('./base/IdentityDialog').then((m) => m.IdentityDialog))
const PlanetGlossary = lazyPart(() => import('./base/PlanetGlossary').then((m) => m.PlanetGlossary))
const ForgeDialog = lazyPart(() => import('./forge/ForgeDialog').then((m) => m.ForgeDialog))
const ResearchDialog = lazyPart(() =>
  import('./forge/ResearchDialog').then((m) => m.ResearchDialog),
)
const InventoryDialog = lazyPart(() =>
  import('./goods/InventoryDialog').then((m) => m.InventoryDialog),
)
const MarketDialog = lazyPart(() => import('./goods/MarketDialog').then((m) => m.MarketDialog))
const PurchaseDialog = lazyPart(() =>
  import('./goods/PurchaseDialog').then((m) => m.PurchaseDialog),
)
const SaleDialog = lazyPart(() => import('./goods/SaleDialog').then((m) => m.SaleDialog))
const SendDialog = lazyPart(() => import('./goods/SendDialog').then((m) => m.SendDialog))
const EventsDialog = lazyPart(() => import('./journeys/EventsDialog').then((m) => m.EventsDialog))
const HistoryDialog = lazyPart(() =>
  import('./journeys/HistoryDialog').then((m) => m.HistoryDialog),
)
const DeepSpaceView = lazyPart(() => import('./DeepSpaceView').then((m) => m.DeepSpaceView))
/**
 * What the effect below preloads. A new lazy dialog has to be added here as well, or its code
 * isn't fetched ahead with the others.
 */
const LATE = [
  BuildDialog,
  UpgradeDialog,
  IdentityDialog,
  PlanetGlossary,
  ForgeDialog,
  ResearchDialog,
  InventoryDialog,
  MarketDialog,
  PurchaseDialog,
  SaleDialog,
  SendDialog,
  EventsDialog,
  HistoryDialog,
  DeepSpaceView,
]

/**
 * Maps each dialog's name to the payload it is opened with; `void` means that it takes none. The
 * pile's type is built on it, so a new dialog starts with an entry here.
 */
export interface PlanetDialogNames {
  /** The number of the slot. */
  build: number
  /**
   * The building as it was when pressed. The dialog also gets the current state, where newer
   * figures may be found.
   */
  upgrade: PlanetBuilding
  identity: void
  glossary: void
  history: void
  events: void
  inventory: void
  /**
   * A sale and a gift both start from an item chosen in the inventory.
   */
  sale: HeldItem
  send: HeldItem
  forge: void
  market: void
  /**
   * The listing chosen in the market, which opens the purchase over itself.
   */
  purchase: ItemListing
  research: void
  /** The map and deep space fill the whole window. */
  map: 'explore' | 'move'
  /**
   * Its view is mounted only while open, so the canvas and its frame loop end with it, and each
   * opening starts with a new camera.
   */
  space: void
}

/**
 * Every name has its place here except the map, which the parent renders because it needs the
 * exploration write and the fleet.
 */
export function PlanetDialogs({
  dialogs,
  state,
  inbox,
  onPlace,
}: {
  dialogs: DialogPile<PlanetDialogNames>
  state: PlanetState
  inbox: ReturnType<typeof useInbox>
  /** Called with a building kit from the inventory, which is then put on a slot. */
  onPlace: (kit: HeldItem) => void
}) {
  // The next sale or gift begins with the last price and receiver.
  const [price, setPrice] = useState('100')
  // Held here rather than in the dialog, so that the text doesn't depend on whether the dialog
  // stays mounted after closing. It lasts as long as this component.
  const [receiver, setReceiver] = useState('')
  // Runs after the first render, so fetching these parts doesn't hold up the base. The empty list
  // of dependencies keeps later renders from starting it again.
  useEffect(() => {
    for (const part of LATE) part.preload()
  }, [])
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
              // The messages are marked as read when the dialog closes, not when it opens, so the
              // list isn't changed by that while it is being looked at. Closing doesn't wait for
              // the write.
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
        {(control) => (
          <MarketDialog
            {...control}
            state={state}
            onBuy={(listing) => dialogs.openOver('purchase', listing)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="purchase">
        {(control, listing) => <PurchaseDialog {...control} {...{ listing, state }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="inventory">
        {(control) => (
          <InventoryDialog
            {...control}
            state={state}
            onPlace={(kit) => {
              // The inventory closes first, as the board beneath it is where the slot for the kit
              // is chosen.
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
      <PiledDialog of={dialogs} name="space">
        {({ isOpen, onClose }) => isOpen && <DeepSpaceView onClose={onClose} />}
      </PiledDialog>
    </>
  )
}
