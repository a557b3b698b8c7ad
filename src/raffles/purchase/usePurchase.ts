import { useRef, useState } from 'react'
import { isOutcomeUnknown, showFailure, statusOf } from '@/core/failures'
import { orFoundInPlace } from '@/core/orFoundInPlace'
import { useAuth } from '@/core/session'
import { readNow } from '@/core/useCheckedWrite'
import { useWrite } from '@/core/useWrite'
import { RAFFLE_TEXTS } from '../constants'
import { raffleQueryKeys, readsOfRaffleLists } from '../queries'
import { roomQueries } from '../roomQueries'
import { roomApi } from '../roomApi'
import type { Raffle, RafflePurchaseForm } from '../records'
import { withValidationDetail } from '../validation'

export interface PurchaseOf {
  raffle: Raffle
  /** Reserved for the buyer, in the order in which they were picked. */
  selectedNumbers: number[]
  onSuccess: () => void
  /** Gets the numbers that were neither bought nor requested. */
  onGiveUp: (unpaid: number[]) => void
  onRaffleGone: () => void
}

/**
 * Buys or requests numbers one by one, and remembers which went through: another try and giving
 * up concern only the others.
 */
export function usePurchase({ raffle, selectedNumbers, ...outcomes }: PurchaseOf) {
  const { code } = raffle
  const { user, refreshUser } = useAuth()
  const settled = useRef(new Set<number>())
  // Shown only once a run has stopped, so that the bill doesn't shrink while it is being paid.
  const [stop, setStop] = useState({ done: [] as number[], isUnsure: false })

  const readBought = async () => {
    for (const { idx, state, ownerId } of await readNow(roomQueries.numbers(code))) {
      if (state === 'sold' && ownerId === user?.id) settled.current.add(idx)
    }
  }
  const buyTheRest = async (form: RafflePurchaseForm) => {
    if (stop.isUnsure) await readBought()
    for (const idx of selectedNumbers) {
      if (settled.current.has(idx)) continue
      await orFoundInPlace(
        roomApi.purchaseRaffleNumber(code, idx, form).catch(withValidationDetail),
        () => readBought().then(() => settled.current.has(idx)),
      )
      settled.current.add(idx)
    }
  }

  const purchase = useWrite({
    send: (form: RafflePurchaseForm) =>
      buyTheRest(form).finally(() => {
        if (form.paymentMethod === 'fires') void refreshUser()
      }),
    refreshes: [raffleQueryKeys.detail(code), ...readsOfRaffleLists],
    success:
      raffle.mode === 'prize'
        ? '¡Solicitud enviada! El organizador revisará tu pago pronto'
        : '¡Compra realizada exitosamente!',
    failure: null,
    onSuccess: outcomes.onSuccess,
    onFailure(error) {
      const done = selectedNumbers.filter((idx) => settled.current.has(idx))
      setStop({ done, isUnsure: isOutcomeUnknown(error) })
      if (statusOf(error) === 404) outcomes.onRaffleGone()
      else showFailure(error, RAFFLE_TEXTS.ERRORS.PAYMENT_FAILED)
    },
  })

  const open = selectedNumbers.filter((idx) => !stop.done.includes(idx))
  return {
    ...stop,
    open,
    run: purchase.run,
    isRunning: purchase.isRunning,
    giveUp: () => outcomes.onGiveUp(open),
  }
}
export type Purchase = ReturnType<typeof usePurchase>
