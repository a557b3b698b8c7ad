/*
 * Shows what a ride's offer consists of and lets it be raised. OfferCard only reads the pricing
 * snapshot. BoostCard takes the amount as text from its caller, turns it into a number and hands
 * it to useBoost, which notes the ride's boost total before sending and compares it with a later
 * reading if the answer is lost. While that outcome is open, the card takes no further raise.
 */
import { use, useState } from 'react'
import { formatFires } from '@/core/format'
import { asNumber } from '@/core/kept'
import { getBackendErrorMessage } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { transportOperations } from '../operations'
import { transportQueries } from '../queries'
import { REQUESTS } from '../readRequests'
import type { TransportRequest } from '../records'
import { fareOf } from './fareOf'
import { TrackerCard } from './TrackerCard'

export function OfferCard({ ride }: { ride: TransportRequest }) {
  const shares = ride.pricing_snapshot
  const fare = fareOf(ride)
  // The null fallback keeps a missing share apart from a share of 0: the first hides its line, the
  // second is shown.
  const commission = toNumber(shares?.platform_commission_fires, null)
  const payout = toNumber(shares?.driver_payout_fires, null)
  return (
    <TrackerCard
      title="Oferta"
      beside={
        <p className="text-note text-soft">Boost: {formatFires(shares?.boost_fires_total)}</p>
      }
    >
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <p className="text-title text-fire">{fare === null ? 'N/D 🔥' : formatFires(fare)}</p>
        <div className="text-note text-soft">
          {commission !== null && <p>Comisión plataforma: {formatFires(commission)}</p>}
          {payout !== null && <p>Pago transportista: {formatFires(payout)}</p>}
        </div>
      </div>
    </TrackerCard>
  )
}

const HAS_DRIVER = 'Un transportista ya aceptó tu viaje: no se aumentó la oferta.'

/** Raises an offer, and only once: after a lost answer, the ride's boost tells whether it arrived. */
function useBoost(
  { id: rideId, status }: TransportRequest,
  then: { onSuccess: () => void; onFailure: (error: unknown) => void },
) {
  const userId = useAuth().user?.id
  // The ride's id is part of the name, so that an unfinished raise of one ride isn't taken for one
  // of another.
  const name = `ride-boost:${rideId}`
  const sayLate = useLateFailure(name, use(OverThePage).orderRide)
  // Gives undefined if the ride is not in the list; boostOf accepts that.
  const readRide = async () => {
    const rides = await readNow(transportQueries.rides(userId))
    return rides.find(({ id }) => id === rideId)
  }
  const boostOf = (ride: TransportRequest | undefined) =>
    toNumber(ride?.pricing_snapshot?.boost_fires_total)
  return useCheckedWrite<number, unknown, number>({
    name,
    input: asNumber,
    known: asNumber,
    send: (fires) => transportOperations.boost(rideId, fires),
    // Runs ahead of sending, and its result is the total that `find` compares with. It throws only
    // if the screen showed an open ride and the new reading has a driver: whoever saw the driver
    // already may still raise.
    before: async () => {
      const now = await readRide()
      // The raise was meant to find a driver, and there is one now.
      if (status === 'open' && now?.status === 'accepted') throw new Error(HAS_DRIVER)
      return boostOf(now)
    },
    // With 50 before and a raise of 100, a reading of 150 means that it arrived. At 50 still, the
    // comparison is false and becomes null, for nothing found. Any increase counts, not just the
    // exact sum.
    find: async (_, before) => boostOf(await readRide()) > before || null,
    refreshes: [REQUESTS],
    movesMoney: true,
    failure: null,
    onSuccess: then.onSuccess,
    // The failure goes two ways: `sayLate` learns whether the outcome is still open, and the card
    // gets the error for its own message, which it hides while in doubt.
    onFailure: (error, _, isOpen) => {
      sayLate(isOpen, 'se aumentó tu oferta')
      then.onFailure(error)
    },
  })
}

export function BoostCard({
  ride,
  text,
  onText,
}: {
  ride: TransportRequest
  /**
   * Kept by the caller as typed digits, not as a number, so that an emptied field stays empty.
   */
  text: string
  onText: (text: string) => void
}) {
  const [message, setMessage] = useState('')
  const boost = useBoost(ride, {
    onSuccess: () => {
      // Emptied on success only: after a failure the amount stays in the field for another try.
      onText('')
      setMessage('')
    },
    onFailure: (error) =>
      setMessage(getBackendErrorMessage(error, 'No se pudo aumentar la oferta')),
  })
  // Worked out from the text on each render, so typing and the quick buttons share one amount:
  // with "10" in the field, +50 makes it "60", and a second press "110".
  const fires = toNumber(text)
  // A second raise now would change the very total that has to show whether the first one arrived.
  const isInDoubt = boost.open !== undefined

  return (
    <TrackerCard title="Aumentar oferta (top-up)">
      <form
        className="grid grid-cols-[auto_auto_1fr_auto] items-center gap-2"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault()
          // The field lets digits through, but "0" is made of digits, too, so the amount is
          // checked again here. A valid one clears the old message before the write starts.
          setMessage(fires > 0 ? '' : 'Solo se permiten números enteros (1,2,3...)')
          if (fires > 0) void boost.run(fires)
        }}
      >
        {[50, 100].map((more) => (
          <Button
            key={more}
            look="quiet"
            className="px-3!"
            onClick={() => onText(String(fires + more))}
          >
            +{more}
          </Button>
        ))}
        <TextField
          isLabelHidden
          label="Fuegos adicionales"
          inputMode="numeric"
          placeholder="Ej: 10"
          value={text}
          onChange={(typed) => /^\d*$/.test(typed) && onText(typed)}
        />
        <Button
          type="submit"
          aria-label="Aumentar oferta"
          icon="🔥"
          className="w-14 px-0!"
          isBusy={boost.isRunning}
          disabled={isInDoubt}
        />
      </form>
      {message && !isInDoubt && (
        <p role="alert" className="text-note text-bad">
          {message}
        </p>
      )}
      <OpenOutcome of={boost}>{(added) => `Tu aumento de ${formatFires(added)}.`}</OpenOutcome>
    </TrackerCard>
  )
}
