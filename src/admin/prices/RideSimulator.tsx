/*
 * Quotes a trial ride between two typed places and shows the answer below the form. Submitting
 * builds a request from the two texts and the vehicle given by the parent, and a successful answer
 * replaces the held quote. The chosen route is kept here next to that quote and is handed to the
 * result, which is loaded only once there is something to show.
 */
import { Suspense, useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MAP_LINKS_ORIGIN } from '@/core/settings'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { buildTransportLocation } from '@/transport/locations'
import { transportOperations } from '@/transport/operations'
import type { TransportQuote, TransportQuoteRequest } from '@/transport/records'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import { SavedPricesOnly } from './priceLayout'
import { type Vehicle, VEHICLES } from './rideValues'

/**
 * Shown as a placeholder only, here and in the delivery simulator, so it never reaches a request.
 */
export const LINK_EXAMPLE = `${MAP_LINKS_ORIGIN}/maps/...`
/**
 * Equal to the number of route cards QuotedRide shows. Raising it alone would bring routes that
 * have no card.
 */
const MOST_ROUTES = 3

/**
 * The module is fetched when a quote is first rendered. The Suspense around it has no fallback, so
 * the space stays empty until then.
 */
const QuotedRide = lazyPart(() => import('./QuotedRide').then((m) => m.QuotedRide))

/** Asks for a ride's price as a passenger would, so it uses the saved prices and not the typed ones. */
export function RideSimulator({
  vehicle,
  onChooseVehicle,
  hasUnsavedPrices,
}: {
  vehicle: Vehicle
  onChooseVehicle: (vehicle: Vehicle) => void
  hasUnsavedPrices: boolean
}) {
  // Replaced only by a successful answer, so after a failed attempt or a change of vehicle the
  // earlier quote stays on screen.
  const [held, setHeld] = useState<TransportQuote | null>(null)
  const [route, setRoute] = useState(0)
  const quoting = useWrite({
    send: (ride: TransportQuoteRequest) => transportOperations.quote(ride),
    refreshes: { nothingBecause: 'a quote changes nothing' },
    success: 'Cotización de transporte generada',
    failure: 'Error al cotizar transporte',
    // An answer without a quote clears the result. The route goes back to the first because the
    // old index belongs to the former list: with index 2 kept, a new quote with a single route
    // would have nothing at that position.
    onSuccess: (answer) => {
      setHeld(answer?.quote ?? null)
      setRoute(0)
    },
  })
  const form = useForm({
    initial: { from: '', to: '' },
    dropsWork: true,
    // The texts are turned into locations only on submitting. The request asks for route 0, and
    // choosing another card later switches between the routes already received without a new
    // request.
    send: ({ from, to }) =>
      quoting.run({
        kind: 'ride',
        from_location: buildTransportLocation(from, null),
        to_location: buildTransportLocation(to, null),
        vehicle_type: vehicle,
        route_index: 0,
        max_alternatives: MOST_ROUTES,
      }),
  })

  return (
    <TitledCard
      title="Simulador Transporte (Personas)"
      note="Usa coordenadas o un link de Google Maps que contenga coords."
    >
      <Form form={form} label="Simulador de viajes">
        <SelectField
          label="Vehículo"
          options={VEHICLES}
          value={vehicle}
          onChange={onChooseVehicle}
        />
        <TextField
          label="Origen (link o lat,lng)"
          placeholder={LINK_EXAMPLE}
          {...form.field('from')}
        />
        <TextField
          label="Destino (link o lat,lng)"
          placeholder={LINK_EXAMPLE}
          {...form.field('to')}
        />
        {hasUnsavedPrices && <SavedPricesOnly />}
        <Button look="quiet" {...form.submitButton}>
          {form.isSending ? 'Calculando…' : 'Cotizar'}
          <span className="sr-only"> el viaje</span>
        </Button>
      </Form>
      {held && (
        <Suspense>
          <QuotedRide quote={held} chosen={route} onChoose={setRoute} />
        </Suspense>
      )}
    </TitledCard>
  )
}
