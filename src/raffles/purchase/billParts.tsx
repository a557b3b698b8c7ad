import { useNow } from '@/core/dates/countdown'
import { formatAmount, formatTime } from '@/core/format'
import { Notice } from '@/ui/Badge'
import type { Figure } from '@/ui/Figures'
import type { Raffle } from '../records'
import type { Purchase } from './usePurchase'

/** The buyer has scrolled down to the button by then. */
const bringIntoSight = (news: HTMLElement | null) => news?.scrollIntoView({ block: 'nearest' })

/** Where a purchase that stopped stands. */
export const HalfWay = ({ purchase: { open, done, lost, isUnsure } }: { purchase: Purchase }) => (
  <div
    key={`${open.length} ${isUnsure}`}
    ref={bringIntoSight}
    role="status"
    className="grid gap-3 empty:hidden"
  >
    {done.length > 0 && (
      <Notice tone="good" title={`Ya quedaron registrados: ${done.join(', ')}`}>
        {open.length > 0 && 'Solo faltan los demás.'}
      </Notice>
    )}
    {lost.length > 0 && (
      <Notice tone="warning" title={`Tu reserva venció y otra persona tomó: ${lost.join(', ')}`}>
        {open.length > 0 ? 'Puedes continuar con los demás.' : 'Elige otros números en el tablero.'}
      </Notice>
    )}
    {isUnsure && (
      <Notice tone="warning" title="No llegó la respuesta">
        Inténtalo de nuevo: ningún número se paga dos veces.
      </Notice>
    )}
  </div>
)

export const Shortage = ({ raffle, missing }: { raffle: Raffle; missing: number }) => (
  <Notice tone="bad" title="Saldo insuficiente">
    Necesitas {formatAmount(missing)} {raffle.mode === 'coins' ? 'monedas' : 'fuegos'} más
  </Notice>
)

/** Until when the numbers wait for their buyer, who may be on the way to the bank. */
export function HeldUntil({ purchase: { open, heldUntil } }: { purchase: Purchase }) {
  const isOver = useNow(10_000) >= heldUntil
  if (open.length === 0) return null
  return (
    <p className="text-note text-soft">
      {isOver
        ? 'Ya no apartamos tus números: termina pronto, otra persona puede tomarlos.'
        : `Apartamos tus números hasta las ${formatTime(heldUntil)}.`}
    </p>
  )
}

/** A bill's first line. Fifty numbers leave its label room. */
export const chosenNumbers = (numbers: number[]): Figure => ({
  label: 'Números seleccionados:',
  value: <b className="block max-w-40">{numbers.join(', ')}</b>,
})
