/*
 * Words the question about a sale that was left without an answer and passes it to `OpenOutcome`,
 * so that the cashier can confirm that same sale again.
 */
import { countOf, formatUsd } from '@/core/format'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { unitsIn } from '../sale/cart'
import type { Checkout } from './useCheckout'

export const OpenSale = ({ of }: { of: Checkout }) => (
  <OpenOutcome of={of} action="Confirmar de nuevo">
    {({ total, cart, qrFires }) =>
      `La venta ${qrFires ? 'por QR ' : ''}de ${formatUsd(total)} (${countOf(unitsIn(cart), 'artículo')}) quedó sin respuesta. Al confirmarla de nuevo no se cobra dos veces. Si ya la cobraste en otro equipo, anula después una de las dos facturas.`
    }
  </OpenOutcome>
)
