import type { ReactNode } from 'react'
import { formatAmount, formatBs, formatDateTime } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import type { FiatWorth } from '@/wallet/records'

/** The fields that all requests to administrators have. */
export interface Review {
  id: WireId
  status: string
  username?: string
  email?: string | null
  created_at: string
}

export interface CardTexts<Row> {
  /** The text of each state on a card. */
  badges: Record<string, [text: string, tone: Tone]>
  /** Stands before the time: "Solicitado: ". */
  asked?: string
  amountOf: (row: Row) => string
  /** The money for the Fires, as the user was told it. */
  paymentOf: (row: Row) => string | null
  /** Whether staff pay the money. It is then shown larger than the Fires. */
  isPaidOut?: boolean
  /** The text of the button that accepts. */
  accept: string
  /** The data to check, and the decision. */
  children: (row: Row) => ReactNode
}

export function ReviewCard<Row extends Review>({
  of: row,
  badges,
  asked,
  amountOf,
  paymentOf,
  isPaidOut,
  accept,
  isChanging,
  onDecide,
  children,
}: CardTexts<Row> & {
  of: Row
  isChanging: boolean
  onDecide: (isAccepted: boolean) => void
}) {
  const { username, email, status, created_at } = row
  const badge = badges[status]
  const sums = [amountOf(row), paymentOf(row)]
  const [larger, other] = isPaidOut && sums[1] ? sums.toReversed() : sums
  const whom = <span className="sr-only"> a {username}</span>
  return (
    <Card aria-busy={isChanging} className="flex h-full flex-col gap-3 aria-busy:opacity-60">
      <div>
        <div className="flex items-start justify-between gap-3">
          <p className="flex min-w-0 flex-wrap items-center gap-x-3 gap-y-1">
            <b className="min-w-0 wrap-anywhere">{username}</b>
            {badge && <Badge tone={badge[1]}>{badge[0]}</Badge>}
          </p>
          <p className="text-right font-semibold whitespace-nowrap">
            <b className="block text-[1.25rem] font-extrabold tracking-tight">{larger}</b>
            {other}
          </p>
        </div>
        <p className="mt-1 text-note wrap-anywhere text-soft">📧 {email}</p>
        <p className="text-note text-soft">
          📅 {asked}
          {formatDateTime(created_at)}
        </p>
      </div>
      {children(row)}
      {status === 'pending' && (
        <div className="mt-auto flex gap-3 *:flex-1">
          <Button look="danger" onClick={() => onDecide(false)}>
            Rechazar{whom}
          </Button>
          <Button
            look="quiet"
            className="border-good/40! text-good! hover:border-good!"
            onClick={() => onDecide(true)}
          >
            {accept}
            {whom}
          </Button>
        </div>
      )}
    </Card>
  )
}

/** The payment in one currency; null if the list doesn't hold it. */
export function paymentIn(
  currency: 'bs' | 'usdt',
  { fiat_amount_ves: bs, usdt_equivalent: usdt }: FiatWorth,
): string | null {
  const sum = toNumber(currency === 'bs' ? bs : usdt, null)
  if (sum === null) return null
  return currency === 'bs' ? formatBs(sum) : `${formatAmount(sum)} USDT`
}

export type Fact = readonly [label: string, value: ReactNode]

/** Data to check or to copy, exactly as it came. A press selects a whole value. */
export const Facts = ({ facts }: { facts: readonly Fact[] }) => (
  <dl className="grid grid-cols-[auto_minmax(0,1fr)] items-baseline gap-x-2 gap-y-1.5 rounded-field bg-raised px-3.5 py-2.5">
    {facts.map(([label, value]) => (
      <div key={label} className="contents">
        <dt className="text-note text-soft">{label}</dt>
        <dd className="text-right font-mono wrap-anywhere select-all">{value}</dd>
      </div>
    ))}
  </dl>
)

/** Shows a long number in groups of four. Copying and searching still give the whole number. */
export const inFours = (text: string | null | undefined): ReactNode =>
  /^\w{12,}$/.test(text ?? '')
    ? text?.match(/.{1,4}/g)?.map((four, place) => (
        <span key={place} className="not-first:ml-[0.6ch]">
          {four}
          <wbr />
        </span>
      ))
    : text

/** An administrator's note, with their name. */
export const Remark = ({
  title,
  tone = 'neutral',
  by,
  children,
}: {
  title: string
  tone?: 'neutral' | 'good' | 'bad'
  by?: ReactNode
  children: ReactNode
}) => (
  <div className={REMARKS[tone]}>
    <p className="text-note text-soft">{title}</p>
    <div className="wrap-anywhere whitespace-pre-line">{children}</div>
    {by && <p className="mt-1 text-note text-faint">{by}</p>}
  </div>
)

const REMARK = 'rounded-field px-3.5 py-2.5'
const REMARKS = {
  neutral: `${REMARK} bg-raised`,
  good: `${REMARK} bg-good/10`,
  bad: `${REMARK} bg-bad/10`,
}
