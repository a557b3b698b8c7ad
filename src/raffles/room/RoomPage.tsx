import { useState } from 'react'
import { PiledDialog, useDialogPile } from '@/core/dialogPile'
import { wordFor } from '@/core/format'
import { Tabs } from '@/ui/Tabs'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { PrizeDialog } from '../PrizeDialog'
import { RaffleBuyModal } from '../purchase/RaffleBuyModal'
import { RaffleParticipantsModal } from '../RaffleParticipantsModal'
import { AccountDialog } from './AccountDialog'
import type { RoomDialogs } from './dialogs'
import { HelpDialog } from './HelpDialog'
import { InfoTab } from './InfoTab'
import { NumbersTab } from './NumbersTab'
import { RequestsPanel } from './RequestsPanel'
import { RoomFigures } from './RoomFigures'
import { RoomHeader } from './RoomHeader'
import type { Room } from './useRaffleRoom'
import { useSelection } from './useSelection'
import { WinnerContactDialog, WinnersTab } from './Winners'

type Tab = 'numbers' | 'info' | 'winners'

const tabsFor = (winners: number): { value: Tab; label: string }[] => [
  { value: 'numbers', label: 'Números' },
  { value: 'info', label: 'Información' },
  ...(winners > 0
    ? [{ value: 'winners' as const, label: wordFor(winners, 'Ganador', 'Ganadores') }]
    : []),
]

export function RoomPage({ room, refresh }: { room: Room; refresh: () => void }) {
  const { raffle, isHost } = room
  const [tab, setTab] = useState<Tab>('numbers')
  const dialogs = useDialogPile<RoomDialogs>()
  const selection = useSelection(room, {
    refresh,
    onReserved: (numbers) => dialogs.openOver('purchase', numbers),
  })
  const hasPanel = useMediaQuery('(min-width: 80rem)', { noSsr: true }) && isHost
  const participants = { raffleCode: raffle.code, raffleMode: raffle.mode, isHost }
  const endPurchase = (unpaid: number[]) => {
    dialogs.close('purchase')
    selection.giveBack(unpaid)
  }

  return (
    <div className="flex items-start justify-center gap-6">
      <div className="grid max-w-5xl min-w-0 flex-1 grid-cols-1 gap-3">
        <RoomHeader room={room} dialogs={dialogs} />
        <RoomFigures room={room} dialogs={dialogs} />
        <Tabs
          isEven
          label="Secciones de la rifa"
          tabs={tabsFor(room.winners.length)}
          value={tab}
          onChange={setTab}
          className="gap-3!"
        >
          {tab === 'numbers' && <NumbersTab room={room} selection={selection} />}
          {tab === 'info' && <InfoTab raffle={raffle} />}
          {tab === 'winners' && <WinnersTab room={room} dialogs={dialogs} />}
        </Tabs>
      </div>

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
        {(control) => <HelpDialog {...control} />}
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
    </div>
  )
}
