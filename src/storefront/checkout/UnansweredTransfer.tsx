import { useState } from 'react'
import { formatDateTime, formatUsd } from '@/core/format'
import { like } from '@/core/kept'
import { isOutcomeUnknown } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { timedDraft } from '@/core/session/timedDraft'
import type { WireId } from '@/core/wire'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { Order } from '@/store/orders/orderRecords'
import { Notice } from '@/ui/Badge'
import type { Purchase } from './purchase'

interface Transfer {
  total?: number
  reference?: string | null
  sentAt?: number
}

/** Kept for a month, as some buyers rarely have a signal. The order itself is offered for half a day. */
const LASTS_MS = 30 * 86_400_000

const noteOf = (storeId: WireId) =>
  timedDraft(`kept:unanswered:${storeId}`, like<Transfer>({}), LASTS_MS, 'local')

/**
 * Sends orders, and notes one that is paid by transfer until its store has it or refuses it. If
 * the same reference is sent again later, that order may exist already.
 */
export async function withTransferNoted(
  purchase: Purchase,
  mayExist: boolean,
  send: (purchase: Purchase, mayExist: boolean) => Promise<Order[]>,
): Promise<Order[]> {
  const { parts } = purchase
  const { storeId, total } = parts[0]!
  const paid = 'order' in purchase ? purchase.order.payment_method : null
  const isTransferred = PAYMENT_METHODS.some(
    ({ id, comesWith }) => comesWith === 'acceptance' && toNumber(paid?.[id]) > 0,
  )
  const reference = paid?.meta?.transfer_reference || paid?.meta?.usdt_tron_hash
  const note = noteOf(storeId)
  const earlier = note.read()
  const sent = isTransferred && reference && earlier?.reference === reference ? earlier : null
  const isNoted = isTransferred && !mayExist && !sent
  if (isNoted) note.write({ total, reference, sentAt: Date.now() })
  try {
    const orders = sent
      ? await send({ ...purchase, askedAt: sent.sentAt ?? purchase.askedAt }, true)
      : await send(purchase, mayExist)
    // Deleted at once, because the checkout is still shown while it closes.
    if (orders.length > 0) for (const part of parts) noteOf(part.storeId).write(null)
    return orders
  } catch (error) {
    // The earlier order's note comes back: its outcome is still unknown.
    if (isNoted && !isOutcomeUnknown(error)) note.write(earlier)
    throw error
  }
}

/**
 * Warns a buyer who comes back later about a transfer without an answer: the order may exist, and be paid.
 */
export function UnansweredTransfer({ storeId }: { storeId: WireId }) {
  const [transfer] = useState(() => noteOf(storeId).read())
  if (!transfer) return null
  const { total, reference, sentAt } = transfer
  const told = [formatDateTime(sentAt), reference && `ref. ${reference}`].filter(Boolean).join(', ')
  return (
    <div className="pb-4">
      <Notice tone="warning">
        Enviaste un pedido{total && ` de ${formatUsd(total)}`}
        {told && ` (${told})`} y no supimos si llegó. Si ya lo pagaste, búscalo en «Mis pedidos» o
        escríbele a la tienda antes de pagar otra vez.
      </Notice>
    </div>
  )
}
