/*
 * Loads a store's tax settings into a form and sends the whole set back on saving. `valuesOf`
 * turns a stored record into field texts. On saving, `settingsOf` lays only the changed fields
 * over a fresh read and turns the result back into numbers and a boolean. If the answer to the
 * write is lost, `areSaved` compares the stored record with what was sent.
 */
import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Loaded } from '@/ui/lists/Loaded'
import type { TaxSettings } from '../bookRecords'
import { FormCard, Loading, SaveRow } from './pieces'
import { bookQueries, booksPath, taxBooksOf } from './queries'
import type { SectionProps } from './section'

/**
 * Fills the IVA field when the stored settings have no rate, as in the empty record of a store
 * without settings. The other two rates have no such default of their own.
 */
const USUAL_IVA_PERCENT = 16
const NO_OR_YES = [
  { value: 'false', label: 'No' },
  { value: 'true', label: 'Sí' },
]

/** The form is shown only once the settings were read, so that its defaults can't replace them. */
export function TaxSettingsCard({ storeId, canManageAccounting }: SectionProps) {
  const settings = useQuery(bookQueries.tax(storeId))
  return (
    <Loaded
      read={settings}
      failure="No pudimos cargar la configuración fiscal"
      skeleton={<Loading>Cargando configuración...</Loading>}
    >
      {(saved) => <TaxForm {...{ storeId, canManageAccounting, saved }} />}
    </Loaded>
  )
}

/**
 * Every sent field must match a fresh read. Numbers are compared after conversion, so a stored
 * "16" equals 16, and the `null` fallback keeps a missing number from passing as 0. For the rest,
 * a missing value, `null`, `false` and an empty text count as the same, so a sent `false` matches
 * a record without that field.
 */
async function areSaved(storeId: WireId, settings: TaxSettings) {
  const saved: Record<string, unknown> = await readNow(bookQueries.tax(storeId))
  return Object.entries(settings).every(([name, value]) =>
    typeof value === 'number'
      ? toNumber(saved[name], null) === value
      : (saved[name] || '') === (value || ''),
  )
}

/**
 * Serves both the form's initial values and the fresh record in `settingsOf`, so an unset field
 * gets the same default in both places.
 */
const valuesOf = (saved: Partial<TaxSettings>) => ({
  iva: String(toNumber(saved.iva_rate_percent, USUAL_IVA_PERCENT)),
  isExempt: String(Boolean(saved.is_iva_exempt)),
  islr: String(toNumber(saved.islr_rate_percent)),
  retention: String(toNumber(saved.retention_iva_rate_percent)),
  rif: saved.tax_id_rif ?? '',
  resolution: saved.seniat_resolution ?? '',
})
type TaxValues = ReturnType<typeof valuesOf>

/** The settings as they are sent: all of them, so unchanged ones are taken as they are stored now. */
function settingsOf(changes: Partial<TaxValues>, today: Partial<TaxSettings>): TaxSettings {
  // The changes come last and win. With 16 and 2 stored for `iva` and `islr`, a change of `islr`
  // to '3' sends 16 and 3. `islr_applies_from_usdt` has no field in the form, so it is carried
  // over from the stored record; without that, the full replacement would lose it.
  const { iva, isExempt, islr, retention, rif, resolution } = { ...valuesOf(today), ...changes }
  return {
    iva_rate_percent: toNumber(iva),
    is_iva_exempt: isExempt === 'true',
    islr_rate_percent: toNumber(islr),
    islr_applies_from_usdt: today.islr_applies_from_usdt ?? 0,
    retention_iva_rate_percent: toNumber(retention),
    tax_id_rif: rif,
    seniat_resolution: resolution,
  }
}

function TaxForm({
  storeId,
  canManageAccounting,
  saved,
}: Pick<SectionProps, 'storeId' | 'canManageAccounting'> & { saved: Partial<TaxSettings> }) {
  const saving = useWrite({
    send: async (changes: Partial<TaxValues>) => {
      // Read at the moment of saving, not taken from `saved`: someone else may have changed
      // another field since the form was opened, and the PUT would write the old value back.
      const settings = settingsOf(changes, await storedNow(bookQueries.tax(storeId)))
      return orFoundInPlace(http.put<unknown>(booksPath(storeId, 'tax-settings'), settings), () =>
        areSaved(storeId, settings),
      )
    },
    refreshes: [bookQueries.tax(storeId).queryKey, taxBooksOf(storeId)],
    success: 'Configuración fiscal guardada',
    failure: 'Error al guardar',
  })
  const form = useForm({
    initial: valuesOf(saved),
    // The full values are ignored on purpose. Passing them on would make every field count as
    // changed and override the fresh read.
    send: (_, changes) => saving.run(changes),
    isReady: canManageAccounting,
    dropsWork: !canManageAccounting,
  })
  const percent = { isCompact: true, sign: '%', placeholder: '0' }
  return (
    <FormCard title="Configuración Fiscal SENIAT" form={form}>
      <MoneyField label="IVA (%)" {...percent} {...form.field('iva')} />
      <SelectField label="Exento de IVA" options={NO_OR_YES} {...form.field('isExempt')} />
      <MoneyField label="ISLR (%)" {...percent} {...form.field('islr')} />
      <MoneyField label="Retención IVA (%)" {...percent} {...form.field('retention')} />
      <TextField label="RIF" className="[&_input]:uppercase" {...form.field('rif')} />
      <TextField label="Resolución SENIAT" {...form.field('resolution')} />
      {canManageAccounting && <SaveRow label="Guardar Configuración" {...form.submitButton} />}
    </FormCard>
  )
}
