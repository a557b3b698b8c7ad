import { use, useEffect, useEffectEvent } from 'react'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { callFromHidden } from '@/core/device/callFromHidden'
import { atName, formatAmount, formatTime } from '@/core/format'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { Figure } from '@/ui/Figures'
import type { Raffle } from '../records'
import { isPaidOutside } from './prices'
import type { Purchase } from './usePurchase'

/** Shows news at the top of a dialog to a buyer who has scrolled down to its button. */
export const bringIntoSight = (news: HTMLElement | null) =>
  news?.scrollIntoView({ block: 'nearest' })

/** What went through, what was lost and what is still open after a purchase has stopped. */
export const HalfWay = ({
  raffle,
  purchase: { open, done, lost, isUnsure, isTooLate },
}: {
  raffle: Raffle
  purchase: Purchase
}) => (
  <div
    key={`${open.length} ${isUnsure} ${isTooLate}`}
    ref={bringIntoSight}
    role="status"
    // Marked like typed work, so that the dialog stays open for a buyer who is called back from the
    // bank: money may be on its way.
    data-restored={(isTooLate && isPaidOutside(raffle)) || undefined}
    className="grid gap-3 empty:hidden"
  >
    {done.length > 0 && (
      <Notice tone="good" title={`Ya quedaron registrados: ${done.join(', ')}`}>
        {open.length > 0 && !isTooLate && 'Solo faltan los demás.'}
      </Notice>
    )}
    {isTooLate && open.length + lost.length > 0 && (
      <TooLate raffle={raffle} numbers={[...open, ...lost]} />
    )}
    {lost.length > 0 && !isTooLate && (
      <Notice tone="warning" title={`Tu reserva venció y otra persona tomó: ${lost.join(', ')}`}>
        {open.length > 0 ? 'Puedes continuar con los demás.' : 'Elige otros números en el tablero.'}
        {isPaidOutside(raffle) && ` Si ya pagaste lo que tomó otra persona, ${askHostFor(raffle)}`}
      </Notice>
    )}
    {isUnsure && (
      <Notice tone="warning" title="No llegó la respuesta">
        Inténtalo de nuevo: ningún número se paga dos veces.
      </Notice>
    )}
  </div>
)

/** The host refunds what was paid at the bank: that money never passes through the platform. */
function askHostFor({ hostUsername, prizeMeta }: Raffle): string {
  const { accountHolder, phone } = prizeMeta?.bankingInfo ?? {}
  const host = [accountHolder || atName(hostUsername), phone].filter(Boolean).join(', ')
  return `pide la devolución a ${host}.`
}

function TooLate({ raffle, numbers }: { raffle: Raffle; numbers: number[] }) {
  const { mode, status, name } = raffle
  const end = status === 'cancelled' ? 'fue cancelada' : 'terminó'
  const userId = useAuth().user?.id
  // Calls buyers back from the bank before they pay for an ended raffle.
  const callBack = useEffectEvent(() => {
    if (isPaidOutside(raffle)) callFromHidden(userId, `No pagues: la rifa "${name}" ${end}`)
  })
  useEffect(() => callBack(), [])
  return (
    <Notice tone="bad" title={`La rifa ${end} sin: ${numbers.join(', ')}`}>
      {mode !== 'prize'
        ? 'No se te cobró nada por ellos.'
        : isPaidOutside(raffle) &&
          `No pagues. Si ya pagaste fuera de la aplicación, ${askHostFor(raffle)}`}
    </Notice>
  )
}

export function Shortage({ raffle, missing }: { raffle: Raffle; missing: number }) {
  const { buyFires } = use(OverThePage)
  const isInCoins = raffle.mode === 'coins'
  return (
    <Notice tone="bad" title="Saldo insuficiente">
      Necesitas {formatAmount(missing)} {isInCoins ? 'monedas' : 'fuegos'} más
      {!isInCoins && (
        <Button look="quiet" size="small" className="mt-2 flex" onClick={buyFires}>
          Comprar Fuegos
        </Button>
      )}
    </Notice>
  )
}

/** The way to the bank and back may take this long. */
const DRAW_IS_NEAR_MS = 30 * 60_000

/**
 * Until when the numbers are held for certain: a phone that sleeps behind the bank's application
 * renews nothing.
 */
export function HeldUntil({
  purchase,
  drawsAt,
}: {
  purchase: Purchase
  /** Only for a request, which takes part only if it is sent before the draw. */
  drawsAt?: Raffle['scheduledDrawAt']
}) {
  const { open, heldUntil, renewsUntil, isTooLate } = purchase
  const now = useNow(10_000)
  if (open.length === 0 || isTooLate) return null
  // An overdue draw isn't near: it waits for the host's decisions and for buyers at the bank.
  const drawTime = timeHere(drawsAt) || 0
  const isDrawNear = now < drawTime && drawTime - now <= DRAW_IS_NEAR_MS
  const isHeld = now < heldUntil
  return (
    <>
      {isDrawNear && (
        <Notice tone="warning">
          El sorteo es a las {formatTime(drawsAt)}: envía tu solicitud antes, o no participas.
        </Notice>
      )}
      {!(isDrawNear && heldUntil >= drawTime) && (
        <p className="text-note text-soft">
          {isHeld
            ? `Apartamos tus números hasta las ${formatTime(heldUntil)}${
                now < renewsUntil ? ', y más mientras tengas esta página a la vista' : ''
              }.`
            : 'Ya no apartamos tus números: termina pronto, otra persona puede tomarlos.'}
        </p>
      )}
    </>
  )
}

/** The first line of a bill. Fifty numbers leave room for its label. */
export const chosenNumbers = (numbers: number[]): Figure => ({
  label: 'Números seleccionados:',
  value: <b className="block max-w-40">{numbers.join(', ')}</b>,
})
