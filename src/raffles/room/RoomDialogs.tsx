/*
 * Holds the dialogs of a raffle room, each tied to a name in the shared pile that decides what is
 * open. Other parts of the room open a dialog by name, and the pile hands its controls to the
 * render function here. The purchase is the involved one: it records itself while it is open, so
 * that it can be picked up again, and erases that record when it ends.
 */
import { useEffect, useState } from 'react'
import { type DialogControl, PiledDialog } from '@/core/screens/dialogPile'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { PrizeDialog } from '../cards/PrizeDialog'
import { RaffleParticipantsModal } from '../participants/RaffleParticipantsModal'
import { openPurchaseOf } from '../purchase/openPurchase'
import { RaffleBuyModal } from '../purchase/RaffleBuyModal'
import { type KeptEntries, useKeptEntries } from '../purchase/useKeptEntries'
import type { Raffle } from '../records'
import { AccountDialog } from './AccountDialog'
import type { RoomPile } from './dialogs'
import { RequestsPanel } from './RequestsPanel'
import { RoomHelp } from './RoomHelp'
import { useRoomSelection } from './SelectionScope'
import type { Room } from './useRaffleRoom'
import { useReopening } from './useReopening'
import { WinnerContactDialog } from './WinnerContactDialog'

export function RoomDialogs({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, isHost } = room
  // The media query hook comes first in the expression so that it runs on every render. With
  // isHost in front, a change of role would alter the order of hooks.
  const hasPanel = useMediaQuery('(min-width: 80rem)', { noSsr: true }) && isHost
  // The same entries go to the reopening hook and to the purchase dialog, so both work on one set.
  const entries = useKeptEntries(raffle.code)
  useReopening(room, dialogs, entries)
  const participants = { raffleCode: raffle.code, raffleMode: raffle.mode, isHost }
  // Requests appear as a side panel for a host on a window of 80rem or more and as a modal
  // otherwise. The panel takes no isOpen, so it is mounted on demand, while the modal is told its
  // state.
  return (
    <>
      <PiledDialog of={dialogs} name="participants">
        {({ isOpen, onClose }) =>
          hasPanel ? (
            isOpen && <RequestsPanel {...participants} onClose={onClose} />
          ) : (
            <RaffleParticipantsModal {...participants} {...{ isOpen, onClose }} />
          )
        }
      </PiledDialog>
      <PiledDialog of={dialogs} name="purchase">
        {(control, numbers) => <Purchase {...control} {...{ raffle, numbers, entries }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="help">
        {(control) => <RoomHelp {...control} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="prize">
        {(control) => <PrizeDialog {...control} raffle={raffle} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="account">
        {(control) => <AccountDialog {...control} raffle={raffle} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="contact">
        {(control) => <WinnerContactDialog {...control} room={room} />}
      </PiledDialog>
    </>
  )
}

function Purchase({
  isOpen,
  onClose,
  raffle,
  numbers,
  entries,
}: DialogControl & { raffle: Raffle; numbers: number[]; entries: KeptEntries }) {
  const selection = useRoomSelection()
  const { code } = raffle
  // Taken once, when the purchase mounts. The effect below writes this value back into the record,
  // so later renders must not work out a new one.
  const [since] = useState(() => openPurchaseOf(code).sinceFor(numbers))
  // The last record is spread first, so its other fields survive while numbers and since are
  // replaced.
  useEffect(() => {
    const { readLast, write } = openPurchaseOf(code)
    write({ ...readLast(), numbers, since })
  }, [code, numbers, since])
  // Success passes an empty list, so nothing is given back; giving up passes the unpaid numbers.
  // The record is erased before closing so that a finished purchase isn't left behind as an open
  // one.
  const end = (unpaid: number[]) => {
    openPurchaseOf(code).write(null)
    onClose()
    selection.giveBack(unpaid)
  }
  return (
    <RaffleBuyModal
      isOpen={isOpen}
      raffle={raffle}
      selectedNumbers={numbers}
      since={since}
      reservedAt={selection.reservedAt}
      entries={entries}
      renew={selection.renew}
      onSuccess={() => end([])}
      onGiveUp={end}
      onRaffleGone={selection.leaveVanished}
    />
  )
}
