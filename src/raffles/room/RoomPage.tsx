/*
 * Lays out one raffle's room: header, figures and tabs in the main column, with the lazily loaded
 * dialogs beside it. A single dialog pile is made here and shared by the header, the figures, the
 * winners tab and RoomDialogs, so a part that opens a dialog needn't know how it is drawn.
 * SelectionScope gets buy as its onReserved step, which opens the purchase dialog over the page
 * with the numbers it is handed.
 */
import { Suspense, useState } from 'react'
import { wordFor } from '@/core/format'
import { useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { Tabs } from '@/ui/Tabs'
import type { RoomOpenings } from './dialogs'
import { InfoTab } from './InfoTab'
import { NumbersTab } from './NumbersTab'
import { RoomFigures } from './RoomFigures'
import { RoomHeader } from './RoomHeader'
import { SelectionScope } from './SelectionScope'
import type { Room } from './useRaffleRoom'
import { WinnersTab } from './Winners'

/** Loaded once the board is there. */
const RoomDialogs = lazyPart(() => import('./RoomDialogs').then((m) => m.RoomDialogs))

type Tab = 'numbers' | 'info' | 'winners'

/**
 * Without winners the third tab is left out, not just empty: tabsFor(0) gives two tabs, tabsFor(3)
 * gives three.
 */
const tabsFor = (winners: number): { value: Tab; label: string }[] => [
  { value: 'numbers', label: 'Números' },
  { value: 'info', label: 'Información' },
  ...(winners > 0
    ? [{ value: 'winners' as const, label: wordFor(winners, 'Ganador', 'Ganadores') }]
    : []),
]

export function RoomPage({ room, refresh }: { room: Room; refresh: () => void }) {
  const { raffle } = room
  const [tab, setTab] = useState<Tab>('numbers')
  const dialogs = useDialogPile<RoomOpenings>()
  const buy = (numbers: number[]) => dialogs.openOver('purchase', numbers)

  // The dialogs stay inside SelectionScope because useRoomSelection counts on its context being
  // there. Suspense has no fallback, so the board shows at once while the dialogs' code still
  // loads.
  return (
    <SelectionScope room={room} refresh={refresh} onReserved={buy}>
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
            {tab === 'numbers' && <NumbersTab room={room} />}
            {tab === 'info' && <InfoTab raffle={raffle} />}
            {tab === 'winners' && <WinnersTab room={room} dialogs={dialogs} />}
          </Tabs>
        </div>

        <Suspense>
          <RoomDialogs room={room} dialogs={dialogs} />
        </Suspense>
      </div>
    </SelectionScope>
  )
}
