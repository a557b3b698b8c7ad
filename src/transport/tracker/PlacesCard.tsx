/*
 * Shows a ride's origin and destination, and swaps them for a form when the user wants to correct
 * them. The form keeps to texts; they become points only on submission, and `onEnd` carries the
 * outcome up to the card, which passes it to `onCorrect` and closes the form.
 */
import { useState } from 'react'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { surestText } from '../locations'
import { pointInText } from '../points'
import type { TransportRequest } from '../records'
import { LocationText } from '../trip/LocationText'
import { TripStop } from '../trip/TripStop'
import { TrackerCard } from './TrackerCard'
import { type Corrections, NO_CORRECTIONS } from './useRideNotes'

const EXAMPLE = 'https://maps.google.com/... o 10.123,-66.456'

/**
 * Gives false when there is nothing to refuse, else the message. Blank text passes, since it
 * corrects nothing. "10.5, -66.9" passes as a pair, but "Calle 5, 10" is refused as a street.
 */
const refusalOf = (text: string, end: string) =>
  text.trim() !== '' &&
  !pointInText(text) &&
  `No pude extraer coordenadas del ${end} (usa link de Google Maps o "lat,lng").`

/** The ride's two places. A correction changes only this device's map. */
export function PlacesCard({
  ride,
  onCorrect,
}: {
  ride: TransportRequest
  /**
   * Gets both ends at once, so each call replaces the earlier pair.
   */
  onCorrect: (corrections: Corrections) => void
}) {
  const [isEditing, setIsEditing] = useState(false)
  // These texts are both what the card shows and what the form starts with, so the form opens with
  // the ride's own places, not with an earlier correction.
  const texts = { from: surestText(ride.from_location), to: surestText(ride.to_location) }
  return (
    <TrackerCard
      title="Origen / Destino"
      beside={
        <Button look="quiet" size="small" onClick={() => setIsEditing(!isEditing)}>
          {isEditing ? 'Cerrar' : 'Editar'}
        </Button>
      }
    >
      {isEditing ? (
        <CorrectionForm
          texts={texts}
          onEnd={(corrections) => {
            // Cancelling ends without an argument and leaves earlier corrections as they were. A
            // reset passes `NO_CORRECTIONS`, which does go through.
            if (corrections) onCorrect(corrections)
            setIsEditing(false)
          }}
        />
      ) : (
        (['from', 'to'] as const).map((end) => (
          <TripStop key={end} end={end}>
            <LocationText text={texts[end]} />
          </TripStop>
        ))
      )}
    </TrackerCard>
  )
}

/**
 * Has three ways out, all through `onEnd`: the points that were typed, nothing, or
 * `NO_CORRECTIONS`.
 */
function CorrectionForm({
  texts,
  onEnd,
}: {
  texts: Record<keyof Corrections, string>
  onEnd: (corrections?: Corrections) => void
}) {
  const form = useForm({
    initial: texts,
    dropsWork: true,
    // Both ends are checked together, so each field can show its own message.
    check: ({ from, to }) => ({ from: refusalOf(from, 'Origen'), to: refusalOf(to, 'Destino') }),
    // A blank field gives null for its end. With "10.5,-66.9" and a blank destination, the result
    // is the point for `from` and null for `to`, and the map then keeps the stored destination.
    send: ({ from, to }) => onEnd({ from: pointInText(from), to: pointInText(to) }),
  })
  return (
    <Form form={form} className="grid gap-3">
      <p className="text-note text-soft">
        Solo mueve los pines en tu mapa. El viaje y lo que ve el transportista no cambian.
      </p>
      <TextField label="Origen (link o lat,lng)" placeholder={EXAMPLE} {...form.field('from')} />
      <TextField label="Destino (link o lat,lng)" placeholder={EXAMPLE} {...form.field('to')} />
      <div className="flex flex-wrap gap-2 *:grow *:px-3">
        <Button {...form.submitButton}>Aplicar</Button>
        <Button look="quiet" onClick={() => onEnd()}>
          Cancelar
        </Button>
        <Button look="quiet" onClick={() => onEnd(NO_CORRECTIONS)}>
          Reset
        </Button>
      </div>
    </Form>
  )
}
