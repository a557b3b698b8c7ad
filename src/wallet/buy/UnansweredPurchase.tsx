import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { FirePurchase } from '../records'
import { proofIn } from './purchase'

/** Says that a request got no answer: its buyer has paid, and would take it for sent. */
export const UnansweredPurchase = ({
  purchase,
  onDiscard,
}: {
  purchase: FirePurchase
  onDiscard: () => void
}) => (
  <Notice tone="warning" title="Aún no sabemos si llegó tu pedido">
    <p className="wrap-anywhere">
      No recibimos respuesta (referencia {proofIn(purchase)}). Envíalo de nuevo sin volver a pagar:
      no se pedirá dos veces.
    </p>
    <Button look="plain" size="small" className="-ml-4" onClick={onDiscard}>
      Descartar
    </Button>
  </Notice>
)
