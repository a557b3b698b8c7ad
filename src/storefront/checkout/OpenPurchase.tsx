import { formatUsd } from '@/core/format'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { Ordering } from './useOrdering'

/** The purchase that got no answer. Nothing else can be ordered until it is settled. */
export const OpenPurchase = ({ ordering }: { ordering: Ordering }) => (
  <OpenOutcome of={ordering} action="Confirmar de nuevo" onDiscard={ordering.giveUp}>
    {({ parts }) => {
      const orders = parts.map(({ storeName, total }) => `${storeName} (${formatUsd(total)})`)
      return `No recibimos respuesta de tu pedido en ${orders.join(' y ')}. Confírmalo de nuevo sin volver a pagar: no se creará dos veces.`
    }}
  </OpenOutcome>
)
