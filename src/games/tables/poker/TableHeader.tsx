/*
 * Shows the table's name, blinds and code, with the way back to the poker page and the player's
 * balance. The back button only navigates; giving up the seat is a write of its own, behind the
 * second button.
 */
import { ArrowLeft, LogOut, Spade } from 'lucide-react'
import { useNavigate } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { IconButton } from '@/ui/IconButton'
import { BalanceChip } from './BalanceChip'
import type { PokerSeat, PokerTableSettings } from './records'
import { useStandUp } from './tableWrites'

export function TableHeader({
  code,
  table,
  ownSeat,
}: {
  code: string
  table: PokerTableSettings
  ownSeat?: PokerSeat
}) {
  const navigate = useNavigate()
  const standUp = useStandUp(code)
  // The button for standing up is left out, not just disabled, while the player is in a hand or
  // has no seat. So `standUp.run` always gets a seat that takes no part in a hand, and the running
  // flag blocks a second press.
  return (
    <header className="flex h-12 items-center gap-2 sm:h-13 sideways:col-start-2 sideways:h-auto sideways:flex-wrap">
      <IconButton label="Volver" icon={<ArrowLeft />} onClick={() => void navigate(paths.poker)} />
      <div className="min-w-0 grow">
        <h1 className="flex items-center gap-1.5 text-section">
          <Spade className="size-4 shrink-0 fill-current" />
          <span className="truncate">{table.name}</span>
        </h1>
        <p className="text-note leading-tight text-soft">
          Ciegas: {formatShortAmount(table.small_blind)}/{formatShortAmount(table.big_blind)} •{' '}
          <span className="whitespace-nowrap">Código: {code}</span>
        </p>
      </div>
      <BalanceChip currency={table.currency_type} />
      {ownSeat && !ownSeat.is_in_hand && (
        <IconButton
          label="Levantarse de la mesa"
          icon={<LogOut />}
          disabled={standUp.isRunning}
          onClick={() => void standUp.run(ownSeat)}
        />
      )}
    </header>
  )
}
