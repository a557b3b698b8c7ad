import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { balanceQuery, moneyMoved, useBalance } from '@/core/money/balance'
import { isOutcomeUnknown, showFailure, statusOf } from '@/core/net/failures'
import { hasSession, useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { takenByOthers } from '../board/numberStates'
import { RAFFLE_TEXTS } from '../constants'
import type { Raffle, RafflePurchaseForm } from '../records'
import { roomApi } from '../room/roomApi'
import { readsOfRaffle, roomQueries } from '../roomQueries'
import { missingFor } from './prices'
import { useHeldNumbers } from './useHeldNumbers'
import { withValidationDetail } from './validation'

export interface PurchaseOf {
  isOpen: boolean
  raffle: Raffle
  /** Reserved for the buyer, in the order in which they were picked. */
  selectedNumbers: number[]
  /** Since when they are kept for this purchase, in ms. */
  since: number
  /** When they were last reserved, in ms. */
  reservedAt: number
  renew: (numbers: number[]) => Promise<boolean>
  onSuccess: () => void
  /** Gets the numbers that were neither bought nor requested. */
  onGiveUp: (unpaid: number[]) => void
  onRaffleGone: () => void
}

/**
 * Buys or requests numbers one by one, and remembers which went through: trying again and giving up
 * concern only the rest. A number that somebody else took after its reservation lapsed leaves the
 * bill, as it would stop every try.
 */
export function usePurchase({
  isOpen,
  raffle,
  selectedNumbers,
  since,
  reservedAt,
  ...steps
}: PurchaseOf) {
  const { code } = raffle
  const { user } = useAuth()
  const balance = useBalance()
  const settled = useRef(new Set<number>())
  const underWay = useRef<Promise<unknown>>(Promise.resolve())
  // Set only when a run has stopped: the bill doesn't shrink while it is being paid.
  const [stop, setStop] = useState({ done: [] as number[], isUnsure: false })
  const [lost, setLost] = useState<number[]>([])
  const open = selectedNumbers.filter((idx) => !stop.done.includes(idx) && !lost.includes(idx))
  const unsettled = () => open.filter((idx) => !settled.current.has(idx))

  const isOnSale = raffle.status === 'active'
  const renew = () => steps.renew(unsettled())
  const held = useHeldNumbers({ isOpen: isOpen && isOnSale, since, reservedAt, renew })

  const readOwners = async () => {
    for (const { idx, state, ownerId } of await readNow(roomQueries.numbers(code))) {
      if (state === 'sold' && sameId(ownerId, user?.id)) settled.current.add(idx)
    }
  }
  /** Buys none of the numbers when the balance is too small for all. */
  const refuseShortage = async () => {
    const fresh = await readNow(balanceQuery(user?.id)).catch(() => balance)
    if (missingFor(raffle, unsettled().length, fresh) > 0) {
      throw new Error('No tienes suficiente saldo')
    }
  }
  const buyTheRest = async (form: RafflePurchaseForm) => {
    await held.makeSure()
    if (stop.isUnsure) await readOwners()
    if (form.paymentMethod === 'fires' && unsettled().length > 1) await refuseShortage()
    for (const idx of unsettled()) {
      const send = () => roomApi.purchaseRaffleNumber(code, idx, form).catch(withValidationDetail)
      await orFoundInPlace<unknown>(send(), async () => {
        await readOwners()
        // The board shows a request only as a reservation, so the request is sent again: it stays
        // one, and its answer confirms it.
        const isRequest = form.paymentMethod !== 'fires'
        return settled.current.has(idx) || (isRequest && send().then(() => true))
      })
      settled.current.add(idx)
    }
  }
  const afterLookingForLosses = async (error: unknown) => {
    // If that read fails too, the refusal's own words still name the number.
    if (!isOutcomeUnknown(error) && statusOf(error) !== 401) await readOwners().catch(() => {})
    throw error
  }

  const purchase = useWrite({
    send: (form: RafflePurchaseForm) =>
      buyTheRest(form)
        .catch(afterLookingForLosses)
        // Some numbers may be paid even if a later one was refused.
        .finally(() => void moneyMoved()),
    refreshes: readsOfRaffle(code),
    success: (_, { paymentMethod }) =>
      paymentMethod === 'fires'
        ? '¡Compra realizada exitosamente!'
        : '¡Solicitud enviada! El organizador revisará tu pago pronto',
    failure: null,
    onSuccess: steps.onSuccess,
    onFailure(error) {
      const done = selectedNumbers.filter((idx) => settled.current.has(idx))
      setStop({ done, isUnsure: isOutcomeUnknown(error) })
      if (statusOf(error) === 404) steps.onRaffleGone()
      else showFailure(error, RAFFLE_TEXTS.ERRORS.PAYMENT_FAILED)
    },
  })

  const board = useQuery(roomQueries.numbers(code)).data ?? []
  const gone = takenByOthers(board, user?.id).filter((idx) => open.includes(idx))
  if (gone.length > 0 && !purchase.isRunning) setLost([...lost, ...gone])

  // During a purchase, and after a lost answer, its price may already be gone from the balance.
  const isBalanceCurrent = isOpen && !purchase.isRunning && !stop.isUnsure

  // Leaving the room gives the numbers back, after a payment that is on its way has ended.
  const leave = useEffectEvent(async () => {
    if (!isOpen) return
    await underWay.current
    // Without a session nothing can be released, and the buyer signs in again to go on.
    if (hasSession()) steps.onGiveUp(unsettled())
  })
  useEffect(() => () => void leave(), [])

  return {
    ...stop,
    lost,
    open,
    /** What the wallet lacks for the open numbers. */
    missing: isBalanceCurrent ? missingFor(raffle, open.length, balance) : 0,
    heldUntil: held.heldUntil,
    renewsUntil: held.renewsUntil,
    /**
     * The raffle was drawn or cancelled meanwhile. After a lost answer the buyer may still try
     * again, to learn what went through.
     */
    isTooLate: !isOnSale && !purchase.isRunning && !stop.isUnsure,
    run: (form: RafflePurchaseForm) => {
      const running = purchase.run(form)
      underWay.current = Promise.all([underWay.current, running])
      return running
    },
    isRunning: purchase.isRunning,
    giveUp: () => steps.onGiveUp(unsettled()),
  }
}
export type Purchase = ReturnType<typeof usePurchase>
