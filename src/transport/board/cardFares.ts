import type { TransportRequest } from '../records'

/** Only for display, if the back end tells no payout. */
const ESTIMATED_SHARE = 0.9

/** A number in any spelling: "2,50", "$3". */
export function looseNumber(value: string | number | null | undefined): number | null {
  const digits = String(value ?? '')
    .replaceAll(',', '.')
    .replace(/[^\d.-]/g, '')
  const number = Number.parseFloat(digits)
  return Number.isFinite(number) ? number : null
}

const times = (a: number | null, b: number | null) => (a === null || b === null ? null : a * b)
const rounded = (value: number | null) => (value === null ? null : Math.round(value))
/** A payout of 0 for a fare that isn't free means that it was never computed. */
const payoutOf = (payout: number | null, total: number | null) =>
  payout === 0 && (total ?? 0) > 0 ? null : payout

/** The amounts on a card: a driver sees what the trip earns, everybody else what it costs. */
export function cardFares(
  request: Pick<TransportRequest, 'pricing_snapshot' | 'fare_fires' | 'fare_usdt'>,
  isForDriver: boolean,
) {
  const snapshot = request.pricing_snapshot
  const rate = looseNumber(snapshot?.fires_per_usdt)
  const totalUsd = looseNumber(snapshot?.gross_fare_usdt) ?? looseNumber(request.fare_usdt)
  const totalFires =
    looseNumber(snapshot?.gross_fare_fires) ??
    looseNumber(request.fare_fires) ??
    rounded(times(totalUsd, rate))
  if (!isForDriver) return { fires: totalFires, usd: totalUsd, earning: null }

  const earning =
    payoutOf(looseNumber(snapshot?.driver_payout_fires), totalFires) ??
    rounded(times(totalFires, ESTIMATED_SHARE))
  const usd =
    payoutOf(looseNumber(snapshot?.driver_payout_usdt), totalUsd) ??
    times(totalUsd, ESTIMATED_SHARE)
  return { fires: earning ?? rounded(times(usd, rate)), usd, earning }
}
