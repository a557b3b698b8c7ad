/*
 * Draws one wallet movement as a list row: icon, label, signed amount, an optional worth in fiat
 * money, time and the balance after it. The rules on type and sign come from `movements`, while
 * this code turns their answers into colours and markup. A `market_redeem` row looks up its
 * withdrawal request among `redeems` and shows that request's state where other rows show their
 * description.
 */
import {
  ArrowDownLeft,
  ArrowUpRight,
  Dices,
  ShoppingBag,
  Trophy,
  Undo2,
  Wallet,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { formatAmount, formatDateTime } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { toNumber } from '@/core/numbers'
import { Badge, type Tone } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import type { RedeemRequest } from '../payoutQueries'
import type { WalletTab, WalletTransaction } from '../records'
import {
  formatCurrency,
  isDebit,
  type MovementIcon,
  movementIcon,
  movementLabel,
  redeemOf,
  signedAmount,
} from './movements'

/**
 * Typed as a full record, so a new `MovementIcon` name fails to compile until it gets a drawing
 * here.
 */
const ICONS: Record<MovementIcon, ReactNode> = {
  incoming: <ArrowDownLeft />,
  outgoing: <ArrowUpRight />,
  purchase: <ShoppingBag />,
  refund: <Undo2 />,
  reward: <Trophy />,
  stake: <Dices />,
  general: <Wallet />,
}

export function MovementRow({
  movement,
  currency,
  redeems,
  today,
}: {
  movement: WalletTransaction
  currency: WalletTab
  redeems: readonly RedeemRequest[]
  today: Date
}) {
  const { type, description, created_at, balance_after } = movement
  // One call colours both the icon and the amount. `signedAmount` asks `isDebit` too, so a red
  // figure carries a minus and a green one a plus.
  const colour = isDebit(movement) ? 'text-bad' : 'text-good'
  return (
    <li className="flex gap-3 px-4 py-3">
      <span
        aria-hidden
        className={cx('tint grid size-10 shrink-0 place-items-center rounded-full', colour)}
      >
        <span className="[&>svg]:size-5">{ICONS[movementIcon(type)]}</span>
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex justify-between gap-3 font-semibold">
          <span className="min-w-0 wrap-anywhere">{movementLabel(type)}</span>
          <span className={cx('whitespace-nowrap', colour)}>
            {signedAmount(movement, currency)}
          </span>
        </div>
        {type === 'market_redeem' ? (
          <WithdrawalState redeem={redeemOf(movement, redeems)} />
        ) : (
          description && <p className="text-note wrap-anywhere text-soft">{description}</p>
        )}
        <FiatSnapshot {...movement} />
        <div className="flex justify-between gap-3 text-note text-faint">
          <time dateTime={created_at}>{formatDateTime(created_at, today)}</time>
          <span>Balance: {formatCurrency[currency](balance_after)}</span>
        </div>
      </div>
    </li>
  )
}

/**
 * Keyed by the exact lower-case status. `approved` and `completed` deliberately read the same to
 * the user.
 */
const STATES: Record<string, [text: string, tone: Tone]> = {
  pending: ['PENDIENTE', 'warning'],
  approved: ['APROBADO', 'good'],
  completed: ['APROBADO', 'good'],
  rejected: ['RECHAZADO', 'bad'],
}

/**
 * Gets undefined when `redeemOf` finds no match, for instance while the requests are still
 * loading; the row then has neither state nor description.
 */
function WithdrawalState({ redeem }: { redeem: RedeemRequest | undefined }) {
  if (!redeem) return null
  // A status that is not in the table still shows, in capitals and a neutral tone: `on_hold` would
  // read "ON_HOLD".
  const [text, tone] = STATES[redeem.status] ?? [redeem.status?.toUpperCase(), 'neutral']
  return (
    <div className="my-1">
      <Badge tone={tone}>{text}</Badge>
      {redeem.status === 'pending' && (
        <p className="mt-1 text-note text-soft">
          ¿Tarda más de 48 horas hábiles? <SupportLink />
        </p>
      )}
      {redeem.processor_notes && (
        <p className="mt-1 text-note text-soft italic">"{redeem.processor_notes}"</p>
      )}
    </div>
  )
}

/** What the movement was worth when it happened, by the rate of that time. */
function FiatSnapshot({ fiat_amount_ves: bs, usdt_equivalent: usd }: WalletTransaction) {
  // Tests for null and undefined rather than for falsiness, so a recorded worth of 0 still gets
  // its line.
  if (bs === null || bs === undefined) return null
  // The dollar part is optional: without a usable figure the line ends after "Bs". Comparing with
  // null keeps a value of 0 visible.
  const hasDollars = toNumber(usd, null) !== null
  return (
    <p className="text-note text-faint">
      Snapshot FIAT: {formatAmount(bs)} Bs{hasDollars && ` (≈ ${formatAmount(usd)} USD)`}
    </p>
  )
}
