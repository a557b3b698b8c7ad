/*
 * Shows one roulette table as a card with its name, players, smallest bet and host. The link only
 * leads to the room's path, which is made from the table's code, and sends no request to join.
 */
import { Users } from 'lucide-react'
import { Link } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { stakeSign } from '@/games/rooms/wager'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import type { RouletteTable } from '../rouletteRecords'
import { WheelIcon } from './marks'

export const PUBLIC_TABLE_PX = 78

/**
 * Gaps are filled: a missing or an empty name becomes "Ruleta", and a missing player count becomes
 * 0, so a table for eight then reads 0/8.
 */
export function PublicTable({ table }: { table: RouletteTable }) {
  return (
    <Card className="flex min-w-0 items-center gap-3">
      <WheelIcon className="size-9 shrink-0" />
      <div className="min-w-0 grow">
        <h3 className="truncate font-bold">{table.name || 'Ruleta'}</h3>
        <p className="flex items-center gap-2 text-note whitespace-nowrap text-soft">
          <span className="flex items-center gap-1">
            <Users role="img" aria-label="Jugadores" className="size-3.5" />
            {table.player_count ?? 0}/{table.max_players}
          </span>
          <span>
            {stakeSign(table.currency_type)} Min: {formatShortAmount(table.min_bet)}
          </span>
          <span className="truncate">@{table.host_username}</span>
        </p>
      </div>
      <Link to={paths.rouletteRoom(table.code)} className={buttonClass({ size: 'small' })}>
        Entrar
      </Link>
    </Card>
  )
}
