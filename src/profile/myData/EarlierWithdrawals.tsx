/*
 * Warns a user who has just changed their payout data about withdrawals that still go to the
 * former destination. It reads the user's requests, keeps those that `goesElsewhere` finds at odds
 * with the saved change, and lists the amount and destination of each.
 */
import { useQuery } from '@tanstack/react-query'
import { formatFires } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { bankNameOf } from '@/core/money/banks'
import { Notice } from '@/ui/Badge'
import { payoutQueries, type RedeemRequest } from '@/wallet/payoutQueries'
import { goesElsewhere, type PayoutChange } from './goesElsewhere'

/**
 * A Tron withdrawal is told by its wallet address, the others by bank and phone; a missing part is
 * dropped together with its separator.
 */
const placeOf = ({ payout_method, bank_code, phone, wallet_address }: RedeemRequest) =>
  payout_method === 'usdt_tron'
    ? wallet_address
    : [bank_code && bankNameOf(bank_code), phone].filter(Boolean).join(' · ')

/** Warns that earlier withdrawals are still paid to the old account, which may be closed by now. */
export function EarlierWithdrawals({ saved }: { saved: PayoutChange }) {
  // `staleTime: 0` makes cached requests be read again on mount. Until data arrives the list is
  // empty, so nothing is shown.
  const { data = [] } = useQuery({ ...payoutQueries.redeems, staleTime: 0 })
  const waiting = data.filter((redeem) => goesElsewhere(redeem, saved))
  if (waiting.length === 0) return null
  return (
    <Notice tone="warning" title="Lo que ya pediste se paga a los datos de antes">
      {waiting.map((redeem) => (
        <p key={redeem.created_at} className="wrap-anywhere">
          {[formatFires(redeem.fires_amount), placeOf(redeem)].filter(Boolean).join(' a ')}
        </p>
      ))}
      <p>
        ¿Allí ya no te llega? <SupportLink>Escribe enseguida a soporte</SupportLink>.
      </p>
    </Notice>
  )
}
