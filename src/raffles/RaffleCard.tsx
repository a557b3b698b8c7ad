/*
 * Draws a raffle as one link to its room, with name, sales, price and pot in a single row.
 * `stakesOf` first turns the mode and amounts into two ready texts. The markup then needs no case
 * for the currency.
 */
import { Gift, Ticket } from 'lucide-react'
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { paths } from '@/core/paths'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import type { Raffle } from './records'

/**
 * Grouping 'always' separates the thousands of four-digit prices too, as in 1.500, which some
 * locales leave bare by default.
 */
const number = new Intl.NumberFormat('es-VE', { useGrouping: 'always' })

function stakesOf({ mode, entryPriceFire, entryPriceCoin, potFires, potCoins }: Raffle) {
  // Any mode but fires and coins gets fixed words instead of amounts. With mode fires, an
  // `entryPriceFire` of 1500 gives the price `1.500 🔥`, while the pot goes through `formatCount`.
  if (mode !== 'fires' && mode !== 'coins') return { price: 'Premio', pot: 'Ver Premio' }
  const [price, pot, sign] =
    mode === 'fires' ? [entryPriceFire, potFires, '🔥'] : [entryPriceCoin, potCoins, '💰']
  return { price: `${number.format(price)} ${sign}`, pot: `${formatCount(pot)} ${sign}` }
}

/** One raffle in a row, which leads to its room. */
export function RaffleCard({ raffle }: { raffle: Raffle }) {
  const { code, name, mode, numbersSold, numbersRange, prizeMeta } = raffle
  const { price, pot } = stakesOf(raffle)
  const Icon = mode === 'prize' ? Gift : Ticket
  return (
    <Link
      to={paths.raffle(code)}
      className="flex min-w-0 items-center gap-3 rounded-card border border-line bg-panel p-3 pr-4 transition-colors duration-150 hover:border-faint"
    >
      <Avatar isSquare name={name} fallback={<Icon className="size-5" />} />
      <span className="min-w-0 flex-1">
        <span className="block truncate font-semibold">{name}</span>
        <span className="flex flex-wrap items-center gap-x-2 text-note text-soft">
          {mode === 'prize' && prizeMeta?.isPromotion && <Badge tone="good">Promoción</Badge>}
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
