import { type DialogControl, PiledDialog } from '@/core/screens/dialogPile'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { PrizeDialog } from '../cards/PrizeDialog'
import { RaffleParticipantsModal } from '../participants/RaffleParticipantsModal'
import { RaffleBuyModal } from '../purchase/RaffleBuyModal'
import type { Raffle } from '../records'
import { AccountDialog } from './AccountDialog'
import type { RoomPile } from './dialogs'
import { RequestsPanel } from './RequestsPanel'
import { RoomHelp } from './RoomHelp'
import { useRoomSelection } from './SelectionScope'
import type { Room } from './useRaffleRoom'
import { WinnerContactDialog } from './WinnerContactDialog'

export function RoomDialogs({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, isHost } = room
  const hasPanel = useMediaQuery('(min-width: 80rem)', { noSsr: true }) && isHost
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
        {(control, numbers) => <Purchase {...control} raffle={raffle} numbers={numbers} />}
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
}: DialogControl & { raffle: Raffle; numbers: number[] }) {
  const selection = useRoomSelection()
  const end = (unpaid: number[]) => {
    onClose()
    selection.giveBack(unpaid)
  }
  return (
    <RaffleBuyModal
      isOpen={isOpen}
      raffle={raffle}
      selectedNumbers={numbers}
      onSuccess={() => end([])}
      onGiveUp={end}
      onRaffleGone={selection.leaveVanished}
    />
  )
}
