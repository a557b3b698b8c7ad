/*
 * Edits the general ride prices and those of each vehicle in one form, with a simulator beside it.
 * The stored record is read by a query, turned into form values by valuesOf, and turned back by
 * pricingOf when the form is sent. The save action then asks for confirmation if needed, refuses
 * when the stored prices have changed, and sends the patch. The chosen vehicle is shared by the
 * price fields and the simulator, so changing it in one changes it in the other.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { http } from '@/core/net/http'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Switch } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import type { TransportPricing } from '../priceRecords'
import { ActionButton } from '../shared/ActionButton'
import { isStored } from '../shared/isStored'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import { COMMISSION, DOLLARS, PriceColumns, PriceFields } from './priceLayout'
import { transportPricingQuery } from './queries'
import { RideSimulator } from './RideSimulator'
import { pricingOf, type Vehicle, valuesOf } from './rideValues'
import { limitTexts, VehiclePrices } from './VehiclePrices'

/** The price of every ride, and the platform's commission. */
export function RidePrices() {
  // The one source for the form: until it has data the switch is disabled and the form isn't
  // ready, so placeholder values can't be taken for stored prices.
  const read = useQuery(transportPricingQuery)
  // The vehicles that were opened; the last one is shown.
  const [seen, setSeen] = useState<Vehicle[]>(['moto'])
  // The list starts with one vehicle and is only ever added to, so there is always a last one.
  const vehicle = seen.at(-1)!
  // Appends even a vehicle that is already in the list. Going from moto to another vehicle and
  // back gives three entries, and the last is again moto. Don't replace the list with just the new
  // choice, as pricingOf is given all the vehicles seen.
  const chooseVehicle = (next: Vehicle) => setSeen([...seen, next])
  const save = useAction({
    on: 'transport-pricing',
    does: 'save',
    // Only a cap of exactly 0 asks for confirmation, since it would make every ride free. An empty
    // field means no cap, which isn't equal to 0, so it is saved without a question.
    question: ({ max_fee_usdt }) =>
      max_fee_usdt === 0
        ? 'Con «Max fee» en 0, todos los viajes costarán $0,00. Para quitar el tope, deja el campo vacío. ¿Guardar así?'
        : undefined,
    // The form is declared further down, which works because this runs only on saving, long after
    // both constants are set. The written return type is needed too: save refers to form and form
    // to save, and TypeScript can't infer two types from each other.
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (pricing: TransportPricing) => http.patch('/api/admin/transport/pricing', pricing),
    refreshes: [transportPricingQuery.queryKey],
    // Tells whether the sent prices are now the stored ones by reading them afresh instead of
    // relying on the cached copy. A single comparison isn't enough: if a vehicle's own price was
    // removed but is still stored, everything that was sent could match while that old price
    // remains.
    find: async (sent) => {
      const stored = await readNow(transportPricingQuery)
      // Compared in both directions, as a vehicle may have lost a price of its own.
      return isStored(sent, stored) && isStored(stored.vehicle_pricing, sent.vehicle_pricing)
    },
    success: 'Configuración de transporte (Personas) guardada',
    failure: 'Error al guardar configuración de transporte',
  })
  // Joins the stored record to what is typed. It uses limitTexts to put the vehicles' caps into
  // words, as those values are objects with a mode and an amount and not plain text.
  const form = useStoredForm({
    stored: valuesOf(read.data),
    // Goes through the same valuesOf as the first read, so that the form compares like with like.
    readStored: async () => valuesOf(await readNow(transportPricingQuery)),
    says: limitTexts,
    isReady: read.data !== undefined,
    // The form's values alone don't make the record: pricingOf also needs the vehicles that were
    // opened and the record as it was read. Its result is what the question, the patch and the
    // later comparison receive.
    send: (values) => save.run(pricingOf(values, seen, read.data)),
  })

  return (
    <PriceColumns>
      <TitledCard
        title="Transporte (Personas)"
        note={
          <>
            Configuración global en <code>transport_pricing_config</code>
          </>
        }
        beside={
          <Switch
            label={form.values.isOn ? 'Activado' : 'Desactivado'}
            disabled={read.data === undefined}
            {...form.toggle('isOn')}
          />
        }
      >
        <Form form={form} label="Precios de los viajes">
          <Loaded read={read} failure="No pudimos cargar los precios de los viajes">
            {() => (
              <>
                <PriceFields>
                  <MoneyField
                    label="Base fee (USD)"
                    {...DOLLARS}
                    {...form.field('base_fee_usdt')}
                  />
                  <MoneyField label="Per km (USD)" {...DOLLARS} {...form.field('per_km_usdt')} />
                  <MoneyField label="Per min (USD)" {...DOLLARS} {...form.field('per_min_usdt')} />
                  <MoneyField label="Min fee (USD)" {...DOLLARS} {...form.field('min_fee_usdt')} />
                  <MoneyField
                    label="Max fee (USD)"
                    {...DOLLARS}
                    placeholder="null"
                    {...form.field('max_fee_usdt')}
                  />
                  <MoneyField
                    label="Comisión % (ej: 0.10 = 10%)"
                    {...COMMISSION}
                    {...form.field('platform_commission_rate')}
                  />
                  <MoneyField
                    label="Comisión fija (USD)"
                    {...DOLLARS}
                    {...form.field('platform_commission_fixed_usdt')}
                  />
                  <MoneyField
                    label="Comisión mínima (USD)"
                    {...DOLLARS}
                    {...form.field('platform_commission_min_usdt')}
                  />
                  <MoneyField
                    label="Comisión máxima (USD)"
                    {...DOLLARS}
                    placeholder="null"
                    {...form.field('platform_commission_max_usdt')}
                  />
                </PriceFields>
                <VehiclePrices form={form} vehicle={vehicle} onChooseVehicle={chooseVehicle} />
              </>
            )}
          </Loaded>
          <OpenOutcome of={save}>{() => 'Los precios de los viajes'}</OpenOutcome>
          <ActionButton
            of={save}
            form={form}
            whom="los precios de los viajes"
            busy="Guardando…"
            className="sm:justify-self-end"
          >
            Guardar
          </ActionButton>
        </Form>
      </TitledCard>
      <RideSimulator
        vehicle={vehicle}
        onChooseVehicle={chooseVehicle}
        hasUnsavedPrices={form.isChanged}
      />
    </PriceColumns>
  )
}
