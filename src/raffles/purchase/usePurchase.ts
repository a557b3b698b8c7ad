import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { isOutcomeUnknown, showFailure, statusOf } from '@/core/net/failures'
import { hasSession, useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { isTaken } from '../board/numberStates'
import { RAFFLE_TEXTS } from '../constants'
import type { Raffle, RafflePurchaseForm } from '../records'
import { roomApi } from '../room/roomApi'
import { readsOfRaffle, roomQueries } from '../roomQueries'
import { withValidationDetail } from './validation'

export interface PurchaseOf {
  isOpen: boolean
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
 * up concern only the others. A reservation can lapse while its buyer is at the bank; a number that
 * somebody else took meanwhile leaves the bill, or it would stop every try.
 */
export function usePurchase({ isOpen, raffle, selectedNumbers, ...outcomes }: PurchaseOf) {
  const { code } = raffle
  const { user, refreshUser } = useAuth()
  const settled = useRef(new Set<number>())
  const lost = useRef(new Set<number>())
  const underWay = useRef<Promise<unknown>>(Promise.resolve())
  // Shown only once a run has stopped, so that the bill doesn't shrink while it is being paid.
  const [stop, setStop] = useState({ done: [] as number[], lost: [] as number[], isUnsure: false })
  const open = selectedNumbers.filter((idx) => !stop.done.includes(idx) && !stop.lost.includes(idx))

  const readOwners = async () => {
    for (const { idx, state, ownerId } of await readNow(roomQueries.numbers(code))) {
      if (state === 'sold' && ownerId === user?.id) settled.current.add(idx)
      if (isTaken(state) && ownerId && ownerId !== user?.id) lost.current.add(idx)
    }
  }
  const buyTheRest = async (form: RafflePurchaseForm) => {
    if (stop.isUnsure) await readOwners()
    for (const idx of open) {
      if (settled.current.has(idx)) continue
      await orFoundInPlace(
        roomApi.purchaseRaffleNumber(code, idx, form).catch(withValidationDetail),
        () => readOwners().then(() => settled.current.has(idx)),
      )
      settled.current.add(idx)
    }
  }
  const afterLookingForLosses = async (error: unknown) => {
    // Without that read the refusal's own words still name the number.
    if (!isOutcomeUnknown(error) && statusOf(error) !== 401) await readOwners().catch(() => {})
    throw error
  }

  const purchase = useWrite({
    send: (form: RafflePurchaseForm) =>
      buyTheRest(form)
        .catch(afterLookingForLosses)
        .finally(() => {
          if (form.paymentMethod === 'fires') void refreshUser()
        }),
    refreshes: readsOfRaffle(code),
    success:
      raffle.mode === 'prize'
        ? '¡Solicitud enviada! El organizador revisará tu pago pronto'
        : '¡Compra realizada exitosamente!',
    failure: null,
    onSuccess: outcomes.onSuccess,
    onFailure(error) {
      const done = selectedNumbers.filter((idx) => settled.current.has(idx))
      const gone = selectedNumbers.filter((idx) => lost.current.has(idx))
      setStop({ done, lost: gone, isUnsure: isOutcomeUnknown(error) })
      if (statusOf(error) === 404) outcomes.onRaffleGone()
      else showFailure(error, RAFFLE_TEXTS.ERRORS.PAYMENT_FAILED)
    },
  })

  // Leaving the room gives up too, though never under a payment that is on its way.
  const leave = useEffectEvent(async () => {
    if (!isOpen) return
    await underWay.current
    const unpaid = open.filter((idx) => !settled.current.has(idx) && !lost.current.has(idx))
    // An expired session can release nothing, and its owner comes back for the numbers.
    if (hasSession()) outcomes.onGiveUp(unpaid)
  })
  useEffect(() => () => void leave(), [])

  return {
    ...stop,
    open,
    run: (form: RafflePurchaseForm) => {
      const running = purchase.run(form)
      underWay.current = Promise.all([underWay.current, running])
      return running
    },
    isRunning: purchase.isRunning,
    giveUp: () => outcomes.onGiveUp(open),
  }
}
export type Purchase = ReturnType<typeof usePurchase>
