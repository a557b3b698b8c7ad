import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { verifyCode } from '@/accounts/oneTimeCode'
import { useOneTimeCode } from '@/accounts/useOneTimeCode'
import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { begunWithdrawal } from '@/wallet/begunWithdrawal'
import type { PayoutData } from '@/wallet/payoutQueries'
import { begunPayout } from './begun'
import type { PayoutChange } from './goesElsewhere'
import { myDataQueries, readPayoutData } from './queries'
import { demands } from './rules'
import type { Opening } from './useOpening'

const PURPOSE = 'payout_data_update'

export type PayoutFields = Record<keyof PayoutData, string>
export type PayoutEditor = ReturnType<typeof usePayoutData>

const fieldsOf = (saved: PayoutData): PayoutFields => ({
  payout_cedula: saved.payout_cedula ?? '',
  payout_phone: saved.payout_phone ?? '',
  payout_bank_code: saved.payout_bank_code ?? '',
  payout_bank_name: saved.payout_bank_name ?? '',
  payout_bank_account: saved.payout_bank_account ?? '',
  payout_usdt_tron: saved.payout_usdt_tron ?? '',
})

/** A bank and its account change together: otherwise one may be joined to another device's other. */
function formOf(saved: PayoutData) {
  const { payout_bank_code, payout_bank_name, payout_bank_account, ...others } = fieldsOf(saved)
  return { ...others, account: { payout_bank_code, payout_bank_name, payout_bank_account } }
}
type PayoutForm = ReturnType<typeof formOf>

/**
 * Saves the data. The record itself tells whether that worked: after a lost answer the code is
 * used up, so a second try is refused although the data is saved.
 */
const savePayoutData = (userId: string, fields: PayoutFields) =>
  orFoundInPlace(
    http.put(apiPath`/api/profile/${userId}/payout-data`, fields, { __suppress403Toast: true }),
    async () =>
      JSON.stringify(fieldsOf(await readPayoutData(userId))) === JSON.stringify(fieldsOf(fields)),
    (error) => isOutcomeUnknown(error) || demands(error, 'requiresOtp'),
  )

/** The account that withdrawals are paid to. It is changed as a whole, and only with a one-time code. */
export function usePayoutData(user: User, opening: Opening) {
  const read = useQuery(myDataQueries.payoutData(user.id, opening))
  const [begun] = useState(begunPayout.read)
  const code = useOneTimeCode(PURPOSE, begun?.codeSentAt)
  const [saved, setSaved] = useState<PayoutChange>()
  /** A code can be checked only once: after a right one, another try only repeats the save. */
  const isVerified = useRef(false)
  const dropCode = () => {
    isVerified.current = false
    code.cancel()
  }

  const save = useWrite({
    send: async ({ account, ...others }: Partial<PayoutForm>) => {
      if (!isVerified.current) await verifyCode(code.code, PURPOSE, { __suppress403Toast: true })
      isVerified.current = true
      // All fields are sent, from a new read: an account replaced on another device must not come back.
      const before = fieldsOf(await readPayoutData(user.id))
      const now = { ...before, ...others, ...account }
      await savePayoutData(user.id, now)
      return { before, now }
    },
    refreshes: { nothingBecause: 'each opening and each withdrawal reads the data anew' },
    success: 'Datos de retiro guardados exitosamente',
    failure: null,
    onSuccess: (change) => {
      dropCode()
      // A withdrawal that waits for its code ends: it has the old account.
      begunWithdrawal.keep(null)
      setSaved(change)
    },
    onFailure: (error) => {
      if (!demands(error, 'requiresOtp')) return showFailure(error, 'Error al guardar datos')
      isVerified.current = false
      toast.error('Código OTP inválido o expirado')
    },
  })
  // Kept while typed: the account's twenty digits are copied from the bank's application.
  const form = useKeptForm({
    keptAs: 'payout-data',
    lastsMs: AN_HOUR_MS,
    isOpen: opening.isOpen,
    initial: formOf(read.data ?? {}),
    isReady: read.isSuccess,
    dropsWork: true,
    send: (_, changes) => {
      if (code.isRequested) return save.run(changes)
      code.request()
      return false
    },
  })

  const { sentAt } = code
  const { isChanged } = form
  const { isOpen } = opening
  useEffect(() => {
    const waits = sentAt !== null && isChanged
    begunPayout.keep(waits ? { codeSentAt: sentAt, isOpen } : null)
  }, [isChanged, sentAt, isOpen])

  return {
    form,
    read,
    code,
    dropCode,
    /** The last change, until the dialog is closed. */
    saved,
    /** A code that arrives after closing is for edits that are gone. */
    awaitsCode: code.isRequested && form.isChanged,
    isRunning: code.isRunning || save.isRunning,
    /** A change cancels the code, which was sent for the former data. */
    change: (fields: Partial<PayoutForm>) => {
      form.set(fields)
      dropCode()
      code.setCode(code.code)
    },
    forget: () => {
      form.reset()
      dropCode()
      setSaved(undefined)
    },
  }
}
