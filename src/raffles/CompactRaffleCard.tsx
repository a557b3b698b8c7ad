/*
 * Turns a raffle into one row that is a link as a whole. The name and the counts come straight
 * from the record, while `stakesOf` supplies the price and the pot and `isPromotion` decides on
 * the badge.
 */
import { Gift, Ticket } from 'lucide-react'
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { isPromotion, stakesOf } from './cards/stakes'
import type { Raffle } from './records'

/**
 * One raffle in a row, which leads to its room. It has its own file so that the profile stays
 * light.
 */
export function CompactRaffleCard({ raffle }: { raffle: Raffle }) {
  const { code, name, mode, numbersSold, numbersRange } = raffle
  const { price, pot } = stakesOf(raffle)
  // Every mode but 'prize' gets the ticket. The capital letter matters: JSX would take a
  // lower-case name for an HTML tag.
  const Icon = mode === 'prize' ? Gift : Ticket
  // `min-w-0` lets the middle column shrink below the width of its text, so that a long name is
  // cut short instead of pushing the pot out.
  return (
    <Link
      to={paths.raffle(code)}
      className="flex min-w-0 items-center gap-3 rounded-card border border-line bg-panel p-3 pr-4 transition-colors duration-150 hover:border-faint"
    >
      <Avatar isSquare name={name} fallback={<Icon className="size-5" />} />
      <span className="min-w-0 flex-1">
        <span className="block truncate font-semibold">{name}</span>
        <span className="flex flex-wrap items-center gap-x-2 text-note text-soft">
          {isPromotion(raffle) && <Badge tone="good">Promoción</Badge>}
          {formatCount(numbersSold)}/{formatCount(numbersRange)} · {price}
        </span>
      </span>
      <span className="shrink-0 text-right">
        <span className="block text-note text-faint">Pote</span>
        <span className="block font-semibold">{pot}</span>
      </span>
    </Link>
  )
}
