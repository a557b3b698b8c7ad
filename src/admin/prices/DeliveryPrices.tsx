/*
 * Edits one store's delivery rules and shows a simulator beside them. The stored configuration is
 * turned into field texts by valuesOf, edited in the form, and turned back by pricingOf when it is
 * saved. The action and the form need each other, so each reaches the other through functions that
 * run later. The simulator receives its trial from the caller and is told whether the form has
 * unsaved changes.
 */
import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import type { FormOf } from '@/core/writes/useForm'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { Switch } from '@/ui/fields/Toggles'
import { TitledCard } from '@/ui/TitledCard'
import type { DeliveryPricing, DeliveryPricingChange } from '../priceRecords'
import { ActionButton } from '../shared/ActionButton'
import { isStored } from '../shared/isStored'
import { useAction } from '../shared/useAction'
import { labelIn, useStoredForm } from '../shared/useStoredForm'
import { DeliverySimulator } from './DeliverySimulator'
import {
  type BandValues,
  type DeliveryValues,
  MODES,
  NEXT_BAND,
  pricingOf,
  valuesOf,
} from './deliveryValues'
import { DOLLARS, PriceColumns, PriceFields } from './priceLayout'
import { deliveryPricingQuery } from './queries'
import type { DeliveryTrial } from './useDeliveryTrial'

/**
 * Lets the money field serve for distances, with "km" in place of a currency sign.
 */
const KM = { isCompact: true, sign: 'km' } as const

/** A store's delivery prices, with a delivery to try them out. */
export function DeliveryPrices({ store, trial }: { store: Store; trial: DeliveryTrial }) {
  // The id is made a string here and again in the request, so a numeric id and the same id as text
  // lead to the same query.
  const query = deliveryPricingQuery(String(store.id))
  // Undefined until the configuration has been read. The form then shows the values of an empty
  // configuration and isn't marked ready, so these aren't mistaken for the store's rules.
  const pricing = useQuery(query).data?.config
  // Named by store, which keeps the saving of one store's rules apart from that of another.
  const save = useAction({
    on: `delivery-pricing:${store.id}`,
    does: 'save',
    // Typing 0 in one of the two fields brings up the question; a field left alone or cleared
    // doesn't, as the null fallback keeps it from being read as 0. Returning undefined means that
    // there is nothing to ask. The return type is written out because the form's own type depends
    // on this action, and TypeScript can't infer the two from each other.
    question: (): string | undefined =>
      // Asks only about a 0 that was just typed, as a store may deliver free on purpose.
      [form.changes.max_fee_usdt, form.changes.free_delivery_from_usdt].some(
        (typed) => toNumber(typed, null) === 0,
      )
        ? `Con 0 en «Max fee» o «Free delivery desde», ${store.name} entregará siempre gratis. Para quitar el límite, deja el campo vacío. ¿Guardar así?`
        : undefined,
    // Lets the form compare with what is stored before anything is sent. It must stay a function,
    // since form is declared below and can't be touched while this object is being built.
    before: (): Promise<void> => form.refuseIfChanged(),
    // Although it is called a patch, it carries the full set of rules, including the amounts of
    // modes that aren't chosen. The satisfies clause checks the body's shape at compile time and
    // changes nothing in it.
    send: (config_patch: DeliveryPricing) =>
      http.patch('/api/admin/ubicacion/config', {
        store_id: String(store.id),
        config_patch,
      } satisfies DeliveryPricingChange),
    refreshes: [query.queryKey],
    // Reads the configuration afresh and compares it with what was sent, so the saving can be
    // confirmed from the stored rules themselves.
    find: async (sent) => isStored(sent, (await readNow(query)).config),
    success: 'Configuración de delivery guardada',
    failure: 'Error al guardar configuración',
  })
  // Both the cached and the freshly read configuration pass through valuesOf, so the form compares
  // texts with texts and not "5" with 5.
  const form = useStoredForm({
    stored: valuesOf(pricing ?? {}),
    readStored: async () => valuesOf((await readNow(query)).config),
    says: { mode: labelIn(MODES) },
    isReady: pricing !== undefined,
    // Only here do the texts become numbers again; the action works with the finished
    // configuration.
    send: (values) => save.run(pricingOf(values)),
  })
  // The mode decides which price fields are drawn. Switching from "flat" to "per_km" hides the
  // fixed fee but leaves its value in the form.
  const { enabled, mode } = form.values

  return (
    <PriceColumns>
      <TitledCard
        title="Reglas de delivery"
        note={
          <>
            Configuración se guarda en <code>stores.settings.ubicacion</code>
          </>
        }
        beside={<Switch label={enabled ? 'Activado' : 'Desactivado'} {...form.toggle('enabled')} />}
      >
        <Form form={form} label={`Reglas de delivery de ${store.name}`}>
          <PriceFields>
            <SelectField
              label="Modo"
              options={MODES}
              className="max-sm:col-span-2"
              {...form.field('mode')}
            />
            <MoneyField
              label="Fallback fee (USD)"
              {...DOLLARS}
              {...form.field('fallback_fee_usdt')}
            />
            <MoneyField
              label="Free delivery desde (USD)"
              {...DOLLARS}
              placeholder="null"
              {...form.field('free_delivery_from_usdt')}
            />
            <MoneyField
              label="Max fee (USD)"
              {...DOLLARS}
              placeholder="null"
              {...form.field('max_fee_usdt')}
            />
            <MoneyField
              label="Cobertura máxima (km) — solo Caracas"
              {...KM}
              placeholder="ej: 25"
              {...form.field('max_delivery_distance_km')}
            />
            {mode === 'flat' && (
              <MoneyField label="Tarifa fija (USD)" {...DOLLARS} {...form.field('flat_fee_usdt')} />
            )}
            {mode === 'per_km' && (
              <>
                <MoneyField label="Base fee (USD)" {...DOLLARS} {...form.field('base_fee_usdt')} />
                <MoneyField label="Per km (USD)" {...DOLLARS} {...form.field('per_km_usdt')} />
              </>
            )}
          </PriceFields>
          {mode === 'bands' && <Bands form={form} />}
          <OpenOutcome of={save}>{() => `Las reglas de delivery de ${store.name}`}</OpenOutcome>
          <ActionButton
            of={save}
            form={form}
            whom={`las reglas de ${store.name}`}
            busy="Guardando…"
            className="sm:justify-self-end"
          >
            Guardar
          </ActionButton>
        </Form>
      </TitledCard>
      <DeliverySimulator trial={trial} hasUnsavedPrices={form.isChanged} />
    </PriceColumns>
  )
}

/**
 * Edits the distance bands as one form field that holds the whole list. Each change hands over a
 * new array, and the old one is left untouched so that the form can still tell the difference.
 */
function Bands({ form }: { form: FormOf<DeliveryValues> }) {
  // This error concerns the list as a whole and is shown below the rows; errors of single fields
  // are looked up in fieldOf.
  const { value: bands, onChange, error } = form.field('bands')
  // Builds the props of one input. Errors are found by path, counted from 0, while the label
  // counts from 1: the first row's distance has the path "bands.0.max_km" and the label "Hasta km,
  // banda 1". The label is hidden from view, as the legend names both columns.
  const fieldOf = (index: number, name: keyof BandValues) => ({
    label: `${name === 'max_km' ? 'Hasta km' : 'Fee'}, banda ${index + 1}`,
    isLabelHidden: true,
    error: form.errorOf(`bands.${index}.${name}`),
    value: bands[index]![name],
    // Copies the list with one band replaced, and that band with one property replaced. With two
    // bands, editing the fee of the second keeps the first band and the second's distance.
    onChange: (value: string) => onChange(bands.with(index, { ...bands[index]!, [name]: value })),
  })
  // Bands have no id, so rows are keyed by position. That works because the inputs take their
  // values from the form: after the first of three bands is removed, the two remaining rows show
  // the former second and third.
  return (
    <fieldset className="grid min-w-0 gap-2">
      <legend className="mb-1.5 text-note font-medium text-soft">Bandas (max_km / fee_usdt)</legend>
      {bands.map((_, index) => (
        <div
          key={index}
          className="grid grid-cols-[minmax(0,1fr)_minmax(0,1fr)_auto] items-center gap-2 has-aria-invalid:items-start"
        >
          <MoneyField {...KM} placeholder="max km" {...fieldOf(index, 'max_km')} />
          <MoneyField {...DOLLARS} placeholder="fee" {...fieldOf(index, 'fee_usdt')} />
          <Button
            look="plain"
            size="small"
            data-weighty
            value={bands.length}
            onClick={() => onChange(bands.toSpliced(index, 1))}
          >
            Quitar<span className="sr-only"> la banda {index + 1}</span>
          </Button>
        </div>
      ))}
      {error && (
        <p role="alert" className="text-note text-bad">
          {error}
        </p>
      )}
      <Button
        look="quiet"
        size="small"
        className="justify-self-start"
        onClick={() => onChange([...bands, NEXT_BAND])}
      >
        + Banda
      </Button>
    </fieldset>
  )
}
