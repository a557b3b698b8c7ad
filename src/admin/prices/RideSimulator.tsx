import { useState } from 'react'
import { formatAmount, formatDecimals } from '@/core/format'
import { MAP_LINKS_ORIGIN } from '@/core/settings'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { buildTransportLocation } from '@/transport/locations'
import { transportOperations } from '@/transport/operations'
import type { TransportQuote, TransportQuoteRequest } from '@/transport/records'
import { Button } from '@/ui/Button'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { PriceCard } from './PriceCard'
import { QuotedRoute } from './QuotedRoute'
import { rideFigures } from './rideFigures'
import { type Vehicle, VEHICLES } from './rideValues'

export const LINK_EXAMPLE = `${MAP_LINKS_ORIGIN}/maps/...`
const MOST_ROUTES = 3

/** Asks for a ride as a passenger would, so it gets the saved prices and not those being typed. */
export function RideSimulator({
  vehicle,
  onChooseVehicle,
}: {
  vehicle: Vehicle
  onChooseVehicle: (vehicle: Vehicle) => void
}) {
  const [held, setHeld] = useState<TransportQuote | null>(null)
  const [route, setRoute] = useState(0)
  const quoting = useWrite({
    send: (ride: TransportQuoteRequest) => transportOperations.quote(ride),
    refreshes: { nothingBecause: 'a quote changes nothing' },
    success: 'Cotización de transporte generada',
    failure: 'Error al cotizar transporte',
    onSuccess: (answer) => {
      setHeld(answer?.quote ?? null)
      setRoute(0)
    },
  })
  const form = useForm({
    initial: { from: '', to: '' },
    dropsWork: true,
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
    <PriceCard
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
        <Button look="quiet" {...form.submitButton}>
          {form.isSending ? 'Calculando…' : 'Cotizar'}
          <span className="sr-only"> el viaje</span>
        </Button>
      </Form>
      {held && <QuotedRide quote={held} chosen={route} onChoose={setRoute} />}
    </PriceCard>
  )
}

function QuotedRide({
  quote,
  chosen,
  onChoose,
}: {
  quote: TransportQuote
  /** The place of its route. */
  chosen: number
  onChoose: (route: number) => void
}) {
  const { routes, route, from, to, hasMap, ...figures } = rideFigures(quote, chosen)
  return (
    <>
      <Figures
        figures={[
          { label: 'Distancia (km)', value: formatDecimals(figures.distance, 3) },
          { label: 'Total cliente (🔥)', value: formatAmount(figures.fare), isTotal: true },
          { label: 'Comisión (🔥)', value: formatAmount(figures.commission) },
          { label: 'Pago transportista (🔥)', value: formatAmount(figures.payout) },
        ]}
      />
      {routes.length > 1 && (
        <div role="group" aria-label="Rutas" className="grid grid-cols-3 gap-2">
          {routes.slice(0, MOST_ROUTES).map((one, index) => (
            <ChoiceCard
              key={index}
              label={`Ruta ${index + 1}`}
              note={
                <>
                  {formatDecimals(one.distance_km, 3)} km
                  <span className="block">{formatAmount(one.gross_fare_fires)} 🔥</span>
                </>
              }
              isChosen={one === route}
              onClick={() => onChoose(index)}
            />
          ))}
        </div>
      )}
      {hasMap && <QuotedRoute from={from} to={to} geometry={route?.geometry} />}
    </>
  )
}
