import { use, useEffect, useEffectEvent, useRef, useState } from 'react'
import { appQueryClient } from '@/core/net/queryClient'
import { type DialogControl, PiledDialog } from '@/core/screens/dialogPile'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { toast } from '@/ui/overlays/toast'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { takenByOthers } from '../board/numberStates'
import { PrizeDialog } from '../cards/PrizeDialog'
import { RaffleParticipantsModal } from '../participants/RaffleParticipantsModal'
import { openPurchaseOf } from '../purchase/openPurchase'
import { isPaidOutside } from '../purchase/prices'
import { RaffleBuyModal } from '../purchase/RaffleBuyModal'
import { RENEW_EVERY_MS } from '../purchase/useHeldNumbers'
import { type KeptEntries, useKeptEntries } from '../purchase/useKeptEntries'
import type { Raffle } from '../records'
import { roomQueries } from '../roomQueries'
import { AccountDialog } from './AccountDialog'
import type { RoomPile } from './dialogs'
import { RequestsPanel } from './RequestsPanel'
import { RoomHelp } from './RoomHelp'
import { useRoomSelection } from './SelectionScope'
import type { Room } from './useRaffleRoom'
import { RUN } from './useSelection'
import { WinnerContactDialog } from './WinnerContactDialog'

export function RoomDialogs({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, isHost } = room
  const hasPanel = useMediaQuery('(min-width: 80rem)', { noSsr: true }) && isHost
  const entries = useKeptEntries(raffle.code)
  useReopening(room, dialogs, entries)
  const participants = { raffleCode: raffle.code, raffleMode: raffle.mode, isHost }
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

/**
 * Goes on with a purchase that was open when the phone dropped the page, however late if its buyer
 * may have paid at the bank. Of an ended raffle it says whom to ask for that money.
 */
function useReopening({ raffle, userNumbers }: Room, dialogs: RoomPile, entries: KeptEntries) {
  const { code, status } = raffle
  const { reserve, renew } = useRoomSelection()
  const { user } = useAuth()
  const { isCovered } = use(OverThePage)
  const isDue = useRef(true)
  const reopen = useEffectEvent(async () => {
    if (!isDue.current) return
    const { read, readLast, write } = openPurchaseOf(code)
    // The Fires that they were buying for it come first, while the numbers wait.
    if (isCovered) return void renew(read()?.numbers ?? [])
    isDue.current = false
    const last = readLast()
    if (!last) return
    // Once nothing is held any more, the viewer's own are bought or asked for.
    const missed = isPaidOutside(raffle)
      ? last.numbers.filter((idx) => !userNumbers.includes(idx))
      : []
    if (status !== 'active') {
      if (missed.length > 0) dialogs.openOver('purchase', missed)
      return
    }
    const board = appQueryClient.getQueryData(roomQueries.numbers(code).queryKey) ?? []
    const numbers = read()?.numbers ?? missed
    const refused =
      numbers.length > 0 ? await reserve(numbers, takenByOthers(board, user?.id)) : undefined
    if (numbers.every((idx) => refused?.includes(idx) && userNumbers.includes(idx))) {
      // It had gone through as the page went: its reference pays for no other numbers.
      write(null)
      entries.forget()
      if (refused) toast.success(`Tu compra ya había llegado: ${numbers.join(', ')}`, RUN)
    }
  })
  useEffect(() => {
    void reopen()
    if (!isCovered) return
    // Their bill, which keeps them otherwise, isn't open yet.
    const timer = setInterval(() => void reopen(), RENEW_EVERY_MS)
    return () => clearInterval(timer)
  }, [isCovered])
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
  const [since] = useState(() => openPurchaseOf(code).sinceFor(numbers))
  useEffect(() => {
    const { readLast, write } = openPurchaseOf(code)
    write({ ...readLast(), numbers, since })
  }, [code, numbers, since])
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
