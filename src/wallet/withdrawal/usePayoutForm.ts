import { useEffect, useEffectEvent, useState } from 'react'
import { typedInto } from '@/core/kept'
import { bankNameOf } from '@/core/money/banks'
import { apiPath, http } from '@/core/net/http'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { PayoutData, WithdrawalOrder } from '../payoutQueries'
import { WITHDRAW_MIN_FIRES } from '../withdrawalTerms'

/** What the user types. The amount stays text until it is sent. */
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
      // Without a name in the profile the code's own is used: another bank's must not stay beside it.
      bank_name: saved.payout_bank_name || bankNameOf(saved.payout_bank_code ?? ''),
      wallet_address: saved.payout_usdt_tron,
    }).filter(([, value]) => Boolean(value)),
  )

/**
 * The withdrawal's form. It outlasts closing, and each opening fills in what the profile has. While it
 * waits for its code it doesn't change, even after a reload: the money must go where its owner has read.
 */
export function usePayoutForm(
  userId: string | undefined,
  isOpen: boolean,
  begun: PayoutForm | undefined,
  waitsForCode: boolean,
) {
  // Typed text outlasts a dropped page for 15 minutes, as long as a code: a cheap phone drops the page while
  // its user copies an address from a wallet. The profile's address would be filled in, and paid.
  const before = useWorkFromBefore(KEPT_AS, typedInto(EMPTY_FORM), A_VISIT_MS)
  const [typed, setTyped] = useState<Partial<PayoutForm>>(begun ?? before ?? {})
  const [proposed, setProposed] = useState<Partial<PayoutForm>>({})
  /** What was typed before the last closing. */
  const [earlier, setEarlier] = useState(EMPTY_FORM)
  const [hasSavedData, setHasSavedData] = useState(false)
  // A closed form that waits for its code is kept by `begunWithdrawal`, until another account is saved.
  useKeptWork(KEPT_AS, isOpen && Object.keys(typed).length > 0 ? typed : null)

  const fill = useEffectEvent((saved: PayoutData) => {
    const known = formOf(saved)
    setHasSavedData(Object.keys(known).some((field) => field !== 'bank_name'))
    // The owner has read the account on the screen, and types the code for that.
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
    /** Whether it holds what was typed before a reload. */
    isRestored: (begun ?? before) !== undefined,
    change: (fields: Partial<PayoutForm>) => setTyped((now) => ({ ...now, ...fields })),
    /** Called when the dialog is closed, but not when another one only covers it. */
    forget: () => {
      if (waitsForCode) return
      // The profile's fields are emptied: its account may change until the next opening, whose
      // read may fail.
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
