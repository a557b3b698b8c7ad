import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { bankNameOf } from '@/core/money/banks'
import { apiPath, http } from '@/core/net/http'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { lastingDraft } from '@/core/session/lastingDraft'
import { fieldsWhere } from '@/core/writes/useForm'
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

/** As long as a code. */
const KEPT_MS = 15 * 60_000
/**
 * What was typed in a page that the phone has dropped, as behind the wallet that tells its address. The
 * profile's account would stand in its place, and be paid.
 */
const leftForm = () => lastingDraft<Partial<PayoutForm>>('payout', KEPT_MS)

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
  const [left] = useState(() => begun ?? leftForm().read() ?? {})
  const [form, setForm] = useState({ ...EMPTY_FORM, ...left })
  const [hasSavedData, setHasSavedData] = useState(false)
  const typedFields = useRef(new Set(Object.keys(left)))
  /** What stands there because the profile said so. */
  const proposedFields = useRef(new Set<string>())

  useKeepOnLeaving(() => {
    const typed = fieldsWhere(form, (name) => typedFields.current.has(name))
    leftForm().write(document.hidden && typedFields.current.size > 0 ? typed : null)
  })

  const fill = useEffectEvent((saved: PayoutData) => {
    const known = formOf(saved)
    setHasSavedData(Object.keys(known).some((field) => field !== 'bank_name'))
    // Its owner has read where it goes, and types the code for that.
    if (waitsForCode) return
    // A slow answer must not replace what is being typed, least of all an address.
    const untouched = Object.entries(known).filter(([field]) => !typedFields.current.has(field))
    for (const [field] of untouched) proposedFields.current.add(field)
    setForm((current) => ({ ...current, ...Object.fromEntries(untouched) }))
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
    form,
    hasSavedData,
    /** It holds what was typed before the phone dropped the page. */
    isRestored: Object.keys(left).length > 0,
    change: (fields: Partial<PayoutForm>) => {
      for (const field of Object.keys(fields)) {
        typedFields.current.add(field)
        proposedFields.current.delete(field)
      }
      setForm((current) => ({ ...current, ...fields }))
    },
    /** For a closing dialog. One that only lies below another, as a ride's news, keeps it. */
    forget: () => {
      if (waitsForCode) return
      typedFields.current.clear()
      // The profile may name another account by the next opening, and its answer may not come.
      const emptied = Object.fromEntries([...proposedFields.current].map((field) => [field, '']))
      setForm((current) => ({ ...current, ...emptied }))
    },
    reset: () => {
      leftForm().write(null)
      typedFields.current.clear()
      setForm(EMPTY_FORM)
    },
  }
}
