/*
 * Lets a store set its own delivery price per km or a total fare, and compares them with the fare
 * of a quoted route. Two flows meet in one form: the saved settings fill its fields, and a quote
 * asked for here writes its USDT fare into one of them. Nothing from a quote is stored until the
 * form is submitted. The figures below combine the form's rate with the distance of this card's
 * quote or, failing that, of the quote passed in by the parent.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatFires } from '@/core/format'
import { http } from '@/core/net/http'
import { positive, toAmountText, toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { isSame, useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import type { TransportQuote } from '@/transport/records'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import type { StoreDeliverySettings } from '../deliveryRecords'
import { originOfStore, placeOf, pricePerKm, suggestedTotal } from './fares'
import { deliveryQueries, settingsPath } from './queries'
import { distanceText, fareText, QuoteError, QuoteFigure, QuoteFigures } from './quoteParts'
import { useRouteQuote } from './useRouteQuote'

/**
 * Both place fields take either form, as placeOf looks for coordinates in whatever was typed.
 */
const PLACE_HINT = 'Dirección o link con coords'

/**
 * Turns the saved settings into the texts that the fields edit. Missing and null become '', while
 * a saved 0 stays '0' because ?? replaces just null and undefined. The default covers the time
 * before the settings have loaded.
 */
const valuesOf = (saved: StoreDeliverySettings = {}) => ({
  customKmRate: String(saved.customKmRate ?? ''),
  customTotalFare: String(saved.customTotalFare ?? ''),
  customValhallaFare: String(saved.customValhallaFare ?? ''),
})

/**
 * Joins the read, the write and the form for one store's delivery settings. The slug is needed
 * besides the id because the owner's store query is keyed by it.
 */
function useDeliverySettings({ id: storeId, slug }: Store) {
  const query = deliveryQueries.settings(storeId)
  const settings = useQuery(query)
  const saving = useWrite({
    // All three values are sent together, so unchanged ones are taken as they are stored now.
    send: async (changes: StoreDeliverySettings) => {
      // The changes are spread last, so they win over the stored values. With a stored rate of 2.5
      // and a changed total of 8, the request carries '2.5' and '8'. The check after the post
      // compares texts on both sides, so a stored null equals an emptied field.
      const values = { ...valuesOf(await storedNow(query)), ...changes }
      return orFoundInPlace<unknown>(http.post(settingsPath(storeId), values), async () =>
        isSame(valuesOf(await storedNow(query)), values),
      )
    },
    // The price decides whether the store's wallet can pay a driver.
    refreshes: [query.queryKey, storeQueries.owner(slug).queryKey],
    success: 'Configuración guardada',
    failure: 'Error guardando configuración',
  })
  const form = useForm({
    initial: valuesOf(settings.data),
    // Passes on the changes alone. Sending the full form values would overwrite whatever was saved
    // elsewhere since this form was filled.
    send: (_, changes) => saving.run(changes),
    isReady: settings.data !== undefined,
    // Prices are often only tried out here, so leaving asks nothing.
    dropsWork: true,
  })
  return { settings, form }
}

export function PerKmPricingCard({
  store,
  destination,
  destinationQuote,
}: {
  store: Store
  destination: string
  destinationQuote: TransportQuote | null
}) {
  // The store's origin is just the starting text. A later change of the store does not replace
  // what stands in the field.
  const [from, setFrom] = useState(originOfStore(store))
  const [to, setTo] = useState('')
  const { settings, form } = useDeliverySettings(store)
  // Each successful answer replaces the Valhalla fare in the form, including one that was typed by
  // hand. It stays an unsaved change until the form is submitted.
  const quoting = useRouteQuote(store.id, 'No se pudo calcular precio por km', (quote) =>
    form.set({ customValhallaFare: toAmountText(quote?.fare_usdt) }),
  )
  // An emptied origin falls back to the first card's destination, then to the store's address.
  // Coordinates are read from the origin field alone, so a fallback travels as plain address text.
  const calculate = () => {
    if (!from && !to) return quoting.setError('Ingresa origen y destino')
    void quoting.ask({
      from_location: placeOf(from || destination || store.address || '', 'Origen', from),
      to_location: placeOf(to || from, 'Destino', to),
    })
  }
  // Keeps the price per km and both places. The two fares are emptied in the form, and the stored
  // ones change when it is saved.
  const clear = () => {
    quoting.clear()
    form.set({ customTotalFare: '', customValhallaFare: '' })
  }

  const { customKmRate, customTotalFare } = form.values
  // Falls back field by field: a quote of this card that lacks a distance still takes the distance
  // of the first card's quote.
  const latest = (field: keyof TransportQuote) =>
    quoting.quote?.[field] ?? destinationQuote?.[field]
  // Uses this card's quote alone, unlike the figures that go through latest, so the line stays
  // hidden until a route was calculated here.
  const perKm = pricePerKm(quoting.quote)
  const total = suggestedTotal(customKmRate, latest('distance_km'))

  return (
    <Card className="grid gap-4">
      <h2 className="text-section">Precio por km (personalizado)</h2>
      <div className="grid gap-3 md:grid-cols-2">
        <TextField label="Origen" placeholder={PLACE_HINT} value={from} onChange={setFrom} />
        <TextField label="Destino" placeholder={PLACE_HINT} value={to} onChange={setTo} />
      </div>
      <Form form={form} label="Precio por km">
        <div className="grid gap-3 md:grid-cols-2">
          <MoneyField
            isCompact
            label="Precio por km (🔥)"
            sign="🔥"
            placeholder="Ej: 2.5"
            hint={positive(customTotalFare) && 'No cuenta mientras haya una tarifa total.'}
            {...form.field('customKmRate')}
          />
          <MoneyField
            isCompact
            label="Tarifa total personalizada (USD)"
            sign="$"
            {...form.field('customTotalFare')}
          />
        </div>
        {hasFailed(settings) && (
          <ReadFailure read={settings} failure="No se pudo cargar la configuración guardada." />
        )}
        <div className="flex flex-wrap gap-2 max-sm:*:grow">
          <Button look="quiet" size="small" isBusy={quoting.isRunning} onClick={calculate}>
            {quoting.isRunning ? 'Calculando...' : 'Calcular precio/km'}
          </Button>
          <Button size="small" {...form.submitButton}>
            Guardar configuración
          </Button>
          <Button look="plain" size="small" onClick={clear}>
            Limpiar
          </Button>
        </div>
        <QuoteError>{quoting.error}</QuoteError>
        {(quoting.quote || customKmRate) && (
          <QuoteFigures>
            <QuoteFigure label="Distancia" value={distanceText(latest('distance_km'))} />
            <QuoteFigure label="Tarifa Valhalla" value={fareText(latest('fare_fires'))}>
              {toNumber(latest('fare_usdt'), null) !== null && (
                <MoneyField
                  isCompact
                  label="Tarifa Valhalla (USDT)"
                  sign="USDT"
                  {...form.field('customValhallaFare')}
                />
              )}
              {perKm !== null && <p>Precio/km Valhalla: {formatFires(perKm)}</p>}
            </QuoteFigure>
            <QuoteFigure
              label="Precio personalizado"
              value={`Total sugerido: ${total === null ? '—' : formatFires(total)}`}
            >
              Tarifa km: {customKmRate ? `${formatFires(customKmRate)}/km` : '—'}
            </QuoteFigure>
          </QuoteFigures>
        )}
      </Form>
    </Card>
  )
}
