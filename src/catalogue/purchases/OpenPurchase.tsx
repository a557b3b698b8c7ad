/*
 * Tells the user about a purchase whose answer got lost, with one message for the invoice and
 * another for its first payments, as the second means that the invoice itself is registered
 * already.
 */
import { formatUsd } from '@/core/format'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { totalOfItems } from '@/store/stock/purchaseSums'
import type { PurchaseSaving } from './purchaseWrites'

export const OpenPurchase = ({ saving }: { saving: PurchaseSaving }) => (
  <>
    <OpenOutcome of={saving}>
      {({ items }) =>
        `La compra de ${formatUsd(totalOfItems(items))} se envió, pero no llegó la respuesta. No la registres de nuevo: lo estamos comprobando.`
      }
    </OpenOutcome>
    <OpenOutcome of={saving.firstPayments}>
      {() =>
        'La compra quedó registrada, pero no llegó la respuesta de sus pagos. No los agregues de nuevo: lo estamos comprobando.'
      }
    </OpenOutcome>
  </>
)
