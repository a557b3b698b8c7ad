/*
 * Names the table, shows its code and the balance, and lets the player leave. Leaving runs through
 * the caller's `inTurn`, and the page moves on only once it has succeeded.
 */
import { ArrowLeft } from 'lucide-react'
import { paths } from '@/core/links/paths'
import { statusOf } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { IconButton } from '@/ui/IconButton'
import type { RouletteTable } from '../rouletteRecords'
import { BalanceChip } from './marks'
import { tablePath } from './queries'
import type { InTurn } from './useBets'

export function TableHeader({ table, inTurn }: { table: RouletteTable; inTurn: InTurn }) {
  const leadOn = useLeadOn()
  // Any value other than `fires` shows the balance in coins.
  const currency = table.currency_type === 'fires' ? 'fires' : 'coins'
  const lineSignal = useLineSignal()
  // Fetches a signal for each request, since `leave` may send two: an aborted signal would end the
  // second one at once.
  const giveUpSeat = () =>
    http.post<unknown>(`${tablePath(table.code)}/leave`, undefined, { signal: lineSignal() })
  const leave = useWrite({
    // `giveUpSeat` is called inside the callback, so the request does not start before `inTurn`
    // runs it. On the repetition a 404 counts as having left, and another failure gives false.
    send: () =>
      inTurn(() =>
        // Leaving twice changes nothing, so it is sent again after a lost answer: no read tells who
        // sits here. The last player closes the table, which is then unknown.
        orFoundInPlace(giveUpSeat(), () => giveUpSeat().catch((error) => statusOf(error) === 404)),
      ),
    movesMoney: true,
    refreshes: [OPEN_ROOMS],
    failure: null,
    onSuccess: () => leadOn(paths.roulette),
  })
  return (
    <header className="flex items-center gap-3">
      <IconButton
        label="Salir de la mesa"
        icon={<ArrowLeft />}
        disabled={leave.isRunning}
        onClick={() => void leave.run()}
      />
      <div className="min-w-0 grow">
        <h1 className="truncate text-section">{table.name || 'Ruleta'}</h1>
        <p className="text-note text-soft">Código: {table.code}</p>
      </div>
      <BalanceChip currency={currency} />
    </header>
  )
}
