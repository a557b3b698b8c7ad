import { useEffect, useEffectEvent, useState } from 'react'
import { typedInto } from '@/core/kept'
import { bankNameOf } from '@/core/money/banks'
import { apiPath, http } from '@/core/net/http'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { PayoutData, WithdrawalOrder } from '../payoutQueries'
import { WITHDRAW_MIN_FIRES } from '../withdrawalTerms'

/** What the user types; the amount stays text until it is sent. */
export type PayoutForm = Omit<WithdrawalOrder, 'fires_amount' | 'network'> & {
  fires_amount: string
}

const EMPTY_FORM: PayoutForm = {
  cedula: '',
  telefono: '',
  bank_code: '',
  bank_name: '',
  fires_amount: String(WITHDRAW_MIN_FIRES),
  wallet_address: '',
  payout_method: 'bs',
}

const KEPT_AS = 'payout'

const formOf = (saved: PayoutData): Partial<PayoutForm> =>
  Object.fromEntries(
    Object.entries({
      cedula: saved.payout_cedula,
      telefono: saved.payout_phone,
      bank_code: saved.payout_bank_code,
      // Without one, the name of a bank that was typed before would stay beside this code.
      bank_name: saved.payout_bank_name || bankNameOf(saved.payout_bank_code ?? ''),
      wallet_address: saved.payout_usdt_tron,
    }).filter(([, value]) => Boolean(value)),
  )

/**
 * The withdrawal's form: it survives closing, and each opening fills in what the profile holds. One
 * that waits for its code stays as it was, also when it was `begun` before a reload: its money must
 * not go elsewhere than its owner has said.
 */
export function usePayoutForm(
  userId: string | undefined,
  isOpen: boolean,
  begun: PayoutForm | undefined,
  waitsForCode: boolean,
) {
  // The account that its owner was copying from their wallet as the phone dropped the page: the profile's would
  // stand in its place, and be paid.
  const before = useWorkFromBefore(KEPT_AS, typedInto(EMPTY_FORM), A_VISIT_MS)
  const [typed, setTyped] = useState<Partial<PayoutForm>>(begun ?? before ?? {})
  const [proposed, setProposed] = useState<Partial<PayoutForm>>({})
  /** What was typed before the last closing. */
  const [earlier, setEarlier] = useState(EMPTY_FORM)
  const [hasSavedData, setHasSavedData] = useState(false)
  // Closed, one that waits for its code is `begunWithdrawal`'s, and ends as its owner saves another account.
  useKeptWork(KEPT_AS, isOpen && Object.keys(typed).length > 0 ? typed : null)

  const fill = useEffectEvent((saved: PayoutData) => {
    const known = formOf(saved)
    setHasSavedData(Object.keys(known).some((field) => field !== 'bank_name'))
    // Its owner has read where it goes, and types the code for that.
    if (!waitsForCode) setProposed(known)
  })
  useEffect(() => {
    if (!isOpen || !userId) return
    const request = new AbortController()
    http
      .get<PayoutData>(apiPath`/api/profile/${userId}/payout-data`, {
        signal: request.signal,
        __suppress403Toast: true,
      })
      .then(
        (saved) => fill(saved),
        () => undefined,
      )
    return () => request.abort()
  }, [isOpen, userId])

  return {
    form: { ...earlier, ...proposed, ...typed },
    hasSavedData,
    /** It holds what was typed before the phone dropped the page. */
    isRestored: (begun ?? before) !== undefined,
    change: (fields: Partial<PayoutForm>) => setTyped((now) => ({ ...now, ...fields })),
    /** For a closing dialog. One that only lies below another, as a ride's news, keeps it. */
    forget: () => {
      if (waitsForCode) return
      // The profile may name another account by the next opening, and its answer may not come.
      const emptied = Object.fromEntries(Object.keys(proposed).map((field) => [field, '']))
      setEarlier({ ...earlier, ...emptied, ...typed })
      setProposed({})
      setTyped({})
    },
    reset: () => {
      setEarlier(EMPTY_FORM)
      setProposed({})
      setTyped({})
    },
  }
}
