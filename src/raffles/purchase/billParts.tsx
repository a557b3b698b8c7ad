import { Notice } from '@/ui/Badge'
import type { Figure } from '@/ui/Figures'
import type { Purchase } from './usePurchase'

/** Where a purchase that stopped stands. */
export const HalfWay = ({ purchase: { done, isUnsure } }: { purchase: Purchase }) => (
  <div role="status" className="grid gap-3 empty:hidden">
    {done.length > 0 && (
      <Notice tone="good" title={`Ya quedaron registrados: ${done.join(', ')}`}>
        Solo faltan los demás.
      </Notice>
    )}
    {isUnsure && (
      <Notice tone="warning" title="No llegó la respuesta">
        Inténtalo de nuevo: ningún número se paga dos veces.
      </Notice>
    )}
  </div>
)

/** A bill's first line. Fifty numbers leave its label room. */
export const chosenNumbers = (numbers: number[]): Figure => ({
  label: 'Números seleccionados:',
  value: <b className="block max-w-40">{numbers.join(', ')}</b>,
})
