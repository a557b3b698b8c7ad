/*
 * Shows a live poker table, from its address code down to the buy-in dialog. A query supplies the
 * table state and an event hook supplies the time at which the turn ends; both meet in Table, once
 * RoomGate has a state to pass on. Table finds the user's own seat and shares it with the header,
 * the felt and the action panel. Pressing a seat on the felt opens the buy-in dialog for that
 * seat, and confirming there runs the sit-down write.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useParams } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { GameRoom } from '@/games/rooms/GameRoom'
import { RoomGate } from '@/games/rooms/RoomGate'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { formatStake } from '@/games/rooms/wager'
import { cx } from '@/ui/cx'
import { Figure } from '@/ui/FigureCard'
import { Felt } from './poker/Felt'
import { titleOfWireName } from './poker/labels'
import { PokerActionPanel } from './poker/PokerActionPanel'
import { pokerQueries } from './poker/queries'
import type { PokerTable } from './poker/records'
import { TableHeader } from './poker/TableHeader'
import { useSitDown } from './poker/tableWrites'
import { useTableEvents } from './poker/useTableEvents'

const BuyInDialog = lazyPart(() => import('./poker/BuyInDialog').then((m) => m.BuyInDialog))

export function PokerTablePage() {
  const { code = '' } = useParams()
  // A different code mounts a new LiveTable, so the buy-in amounts chosen, open dialogs and turn
  // time of one table can't leak into another.
  return <LiveTable key={code} code={code} />
}

function LiveTable({ code }: { code: string }) {
  const read = useQuery(pokerQueries.table(code))
  // Called beside the query and outside RoomGate, so the hook runs while the table is still
  // loading. It is the source of turnEndsAt, which the table state doesn't supply to the panel.
  const turnEndsAt = useTableEvents(code)
  return (
    <RoomGate
      read={read}
      lobbyPath={paths.poker}
      loading="Cargando mesa..."
      unknown="Mesa no encontrada"
      failure="No pudimos cargar la mesa"
    >
      {(state) => <Table {...{ code, state, turnEndsAt }} />}
    </RoomGate>
  )
}

function Table(props: { code: string; state: PokerTable; turnEndsAt: number }) {
  const { code, state, turnEndsAt } = props
  const { table, mySeat } = state
  // The state may come without seats; an empty list lets the search below find nothing instead of
  // failing.
  const seats = state.seats ?? []
  const { user } = useAuth()
  // Undefined for someone who is watching. The stake then doesn't count as in play, and neither
  // does it for a seat that is out of the hand or already all in. For example, is_in_hand true
  // with is_all_in true gives false.
  const ownSeat = seats.find(({ user_id }) => sameId(user_id, user?.id))
  // Held here and not in the dialog, because its outcome is also shown above the felt, where it
  // stays visible after the dialog closes. While the write runs or its outcome is still open, the
  // dialog is disabled, which keeps a second purchase from starting.
  const sitDown = useSitDown(code, mySeat)
  // The dialog is opened with the number of the pressed seat, and the same number comes back as
  // seat_number when it is drawn.
  const dialogs = useDialogPile<{ buyIn: number }>()
  // The chosen amounts by seat number, kept outside the dialog so that closing it doesn't lose
  // them. Setting 500 for seat 3 gives { 3: 500 }; opening seat 5 next finds no entry, so chosen
  // is undefined there, and seat 3 still has its 500.
  const [buyIns, setBuyIns] = useState<Record<number, number>>({})
  return (
    <GameRoom
      light="#2b1d26"
      headAt="right"
      hasStakeInPlay={ownSeat?.is_in_hand && !ownSeat.is_all_in}
      className="max-w-6xl"
    >
      <div className="grid grow gap-x-8 gap-y-4 xl:grid-cols-[minmax(0,1fr)_auto]">
        <div
          className={cx(
            // On a phone the table fills the first screen, with its buttons in the dock. The facts
            // are below.
            'flex min-h-[calc(100dvh-var(--bar-top)-var(--bar-bottom)-7.5rem)] min-w-0 flex-col gap-1 xl:min-h-0',
            'sideways:grid sideways:min-h-[calc(100dvh-1rem)] sideways:grid-cols-[minmax(0,1fr)_15rem] sideways:grid-rows-[auto_1fr] sideways:gap-x-4',
          )}
        >
          <TableHeader {...{ code, table, ownSeat }} />
          <OpenOutcome of={sitDown}>
            {({ buy_in }) => `Tu compra de ${formatStake(buy_in, table.currency_type)} en fichas.`}
          </OpenOutcome>
          <Felt {...{ code, state, ownSeat }} onSit={(seat) => dialogs.open('buyIn', seat)} />
          <UnderThumb>
            <PokerActionPanel {...{ code, state, ownSeat, turnEndsAt }} />
          </UnderThumb>
        </div>
        <TableFacts {...state} />
      </div>
      <PiledDialog of={dialogs} name="buyIn">
        {(control, seat_number) => (
          <BuyInDialog
            {...control}
            table={table}
            chosen={buyIns[seat_number]}
            disabled={sitDown.isRunning || sitDown.open !== undefined}
            onChange={(amount) => setBuyIns({ ...buyIns, [seat_number]: amount })}
            onSit={(buy_in) => void sitDown.run({ seat_number, buy_in })}
          />
        )}
      </PiledDialog>
    </GameRoom>
  )
}

function TableFacts({ table, seats }: PokerTable) {
  // Seats with another status aren't counted. Three occupied seats at a table for six show as
  // "3/6", or as "3/-" when max_seats is missing.
  const occupied = (seats ?? []).filter(({ status }) => status === 'occupied').length
  const buyIn = `${formatShortAmount(table.min_buy_in)} - ${formatShortAmount(table.max_buy_in)}`
  return (
    <div className="grid grid-cols-2 content-center gap-4 p-2 sm:grid-cols-4 xl:grid-cols-1">
      <Figure label="Jugadores" value={`${occupied}/${table.max_seats ?? '-'}`} />
      <Figure label="Manos jugadas" value={formatShortAmount(table.total_hands_played)} />
      <Figure label="Buy-in" value={buyIn} />
      <Figure label="Estructura" value={titleOfWireName(table.betting_structure)} />
    </div>
  )
}
