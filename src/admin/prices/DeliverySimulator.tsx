/*
 * Lets an administrator try out a delivery price and see its result. The form and the last held
 * answer both come in through the trial, so this component keeps no quote of its own and a parent
 * decides how long they live. The destination field either takes free text or replaces it with the
 * coordinates of a chosen suggestion, and submitting goes through the form from the trial. Once
 * there is a held result, its store name and quote are drawn as figures, with a map below when the
 * destination has a usable point.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatAmount, formatDecimals } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { LateSuggestField } from '@/core/screens/LateSuggestField'
import { useSettled } from '@/core/screens/useSettled'
import { Form } from '@/core/writes/Form'
import { formatPoint, toPoint } from '@/transport/points'
import type { GeocodedPlace } from '@/transport/records'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Figures } from '@/ui/Figures'
import { TitledCard } from '@/ui/TitledCard'
import { DOLLARS, SavedPricesOnly } from './priceLayout'
import { placesQuery } from './queries'
import { QuotedRoute } from './QuotedRoute'
import { LINK_EXAMPLE } from './RideSimulator'
import type { DeliveryTrial } from './useDeliveryTrial'

/**
 * Handed to useSettled as the time the destination text must rest before it is searched for. A
 * lower value means more searches while someone is still typing.
 */
const SEARCH_REST_MS = 450

export const DeliverySimulator = ({
  trial: { form, held },
  hasUnsavedPrices,
}: {
  trial: DeliveryTrial
  hasUnsavedPrices: boolean
}) => (
  <TitledCard
    title="Simulador (Valhalla)"
    note={
      <>
        Destino debe incluir coordenadas. Ejemplo: link Google Maps con <code>query=lat,lng</code> o
        texto "lat,lng".
      </>
    }
  >
    <Form form={form} label="Simulador de delivery">
      <DestinationField {...form.field('to_address')} />
      <MoneyField label="Subtotal (USD)" {...DOLLARS} {...form.field('subtotal_usdt')} />
      {hasUnsavedPrices && <SavedPricesOnly />}
      <Button look="quiet" {...form.submitButton}>
        {form.isSending ? 'Calculando…' : 'Cotizar'}
        <span className="sr-only"> el delivery</span>
      </Button>
    </Form>
    {held && <QuotedDelivery {...held} />}
  </TitledCard>
)

/** Finds places by name. Only places with coordinates can be chosen, as the price depends on them. */
function DestinationField({
  value,
  onChange,
}: {
  value: string
  onChange: (text: string) => void
}) {
  // Typing opens the list, and the field itself can open or close it through onOpenChange. It is
  // kept apart from the query, so closing the list leaves the loaded places alone.
  const [isOpen, setIsOpen] = useState(false)
  const text = value.trim()
  // The settled text lags behind the typed one, so the two differ during typing and are equal
  // again after the rest. Both are trimmed, so adding a space at the end doesn't start another
  // search.
  const isSettled = useSettled(text, SEARCH_REST_MS) === text
  // While the text is still changing the query gets an empty text instead of each half-typed word.
  // The default of an empty list covers the time before there is data.
  const { data: places = [], isFetching } = useQuery(placesQuery(isSettled ? text : ''))
  return (
    <LateSuggestField<GeocodedPlace>
      label="Destino (texto / URL / Link Maps)"
      placeholder={LINK_EXAMPLE}
      value={value}
      onChange={(next) => {
        onChange(next)
        setIsOpen(true)
      }}
      isOpen={isOpen}
      onOpenChange={setIsOpen}
      isLoading={isFetching}
      heading={{
        text: isFetching ? 'Buscando…' : 'Sugerencias',
        closeLabel: 'Cerrar sugerencias',
        onClose: () => setIsOpen(false),
      }}
      noneText={isFetching ? '' : undefined}
      suggestions={places}
      keyOf={({ osm_type, osm_id, lat, lng }) => [osm_type, osm_id, lat, lng].join()}
      renderSuggestion={(place) => {
        const point = toPoint(place)
        const { street, city } = place
        // The street is left out when it merely repeats the place's name. That gives false, and a
        // missing city or point gives another falsy entry, all of which are filtered out before
        // joining so that no stray separators appear.
        const where = [street !== place.name && street, city, point && formatPoint(point, 6, ',')]
        return (
          <>
            <span className="block font-semibold">
              {place.label || place.name || `${place.lat},${place.lng}`}
            </span>
            <span className="block text-note text-soft">{where.filter(Boolean).join(' · ')}</span>
          </>
        )
      }}
      onChoose={(place) => {
        // A place without a usable point leaves the field as it was. Otherwise the form's own
        // onChange is called, not the wrapper used for typing, so choosing a place doesn't set the
        // list open again.
        const point = toPoint(place)
        if (point) onChange(formatPoint(point, 6, ','))
      }}
    />
  )
}

function QuotedDelivery({ storeName, quote }: NonNullable<DeliveryTrial['held']>) {
  const { distance_km, fee_usdt, route } = quote
  // Either point can be null. Without an origin only its figure is left out, but without a
  // destination the map goes too.
  const [from, to] = [toPoint(quote.from), toPoint(quote.to)]
  // Null marks a missing duration, so its figure is left out rather than shown as 0. A route of 90
  // seconds is shown as 90 / 60 = 1.5 minutes.
  const seconds = toNumber(route?.durationSeconds, null)
  return (
    <>
      <section aria-label="Cotización de delivery" className="grid gap-2">
        <h3 className="font-semibold">{storeName}</h3>
        <Figures
          figures={[
            { label: 'Distancia (km)', value: formatDecimals(distance_km, 3) },
            ...(from ? [{ label: 'Origen (lat,lng)', value: formatPoint(from, 6) }] : []),
            ...(to ? [{ label: 'Destino (lat,lng)', value: formatPoint(to, 6) }] : []),
            { label: 'Fee (USD)', value: formatAmount(fee_usdt), isTotal: true },
            { label: 'Provider', value: route?.provider || 'unknown' },
            ...(seconds === null
              ? []
              : [{ label: 'Duración (min)', value: formatDecimals(seconds / 60, 1) }]),
          ]}
        />
      </section>
      {to && <QuotedRoute from={from} to={to} geometry={route?.geometry} linksTarget />}
    </>
  )
}
