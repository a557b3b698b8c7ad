import { PiledDialog } from '@/core/dialogPile'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { PrizeDialog } from '../PrizeDialog'
import { RaffleBuyModal } from '../purchase/RaffleBuyModal'
import { RaffleParticipantsModal } from '../RaffleParticipantsModal'
import { AccountDialog } from './AccountDialog'
import type { RoomPile } from './dialogs'
import { RoomHelp } from './RoomHelp'
import { RequestsPanel } from './RequestsPanel'
import type { Room } from './useRaffleRoom'
import type { Selection } from './useSelection'
import { WinnerContactDialog } from './WinnerContactDialog'

export function RoomDialogs({
  room,
  dialogs,
  selection,
}: {
  room: Room
  dialogs: RoomPile
  selection: Selection
}) {
  const { raffle, isHost } = room
  const hasPanel = useMediaQuery('(min-width: 80rem)', { noSsr: true }) && isHost
  const participants = { raffleCode: raffle.code, raffleMode: raffle.mode, isHost }
  const endPurchase = (unpaid: number[]) => {
    dialogs.close('purchase')
    selection.giveBack(unpaid)
  }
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
        {({ isOpen }, numbers) => (
          <RaffleBuyModal
            isOpen={isOpen}
            raffle={raffle}
            selectedNumbers={numbers}
            onSuccess={() => endPurchase([])}
            onGiveUp={endPurchase}
            onRaffleGone={selection.leaveVanished}
          />
        )}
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
