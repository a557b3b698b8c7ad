/*
 * Shows the FIAT settings in force and edits them in a form. The stored config becomes text in
 * valuesOf, the form changes that text, and sentOf turns it back into numbers for the PATCH. The
 * same two steps are applied to a fresh read when a save is compared with what is stored, so both
 * sides have the same shape.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatCount, formatUsd } from '@/core/format'
import {
  type FiatConfig,
  type FiatContext,
  fiatQuery,
  PLATFORM_FIRES_PER_USD,
} from '@/core/money/fiat'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Checkbox } from '@/ui/fields/Toggles'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import { ActionButton } from '../shared/ActionButton'
import { FigureLines } from '../shared/FigureLines'
import { isStored } from '../shared/isStored'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'

/**
 * A missing number gives an empty field instead of a 0 that could be saved by mistake. Going
 * through a number also evens out the notation: "10.50" and 10.5 both become "10.5", so they don't
 * look like a change.
 */
const textOf = (value: unknown) => String(toNumber(value, ''))

/**
 * Before the config is read, shadow mode counts as on and the plugin as off. Once there is a
 * config, a missing shadow flag counts as off.
 */
const valuesOf = (config: FiatConfig | null | undefined) => ({
  margin: textOf(config?.margin_percent),
  age: textOf(config?.max_rate_age_minutes),
  fires: textOf(config?.fires_per_usdt),
  isEnabled: Boolean(config?.is_enabled),
  isShadow: config ? Boolean(config.shadow_mode_enabled) : true,
})

/** The settings as they are sent. An empty field is left out, so the stored value stays. */
const sentOf = ({ margin, age, fires, isEnabled, isShadow }: ReturnType<typeof valuesOf>) => ({
  margin_percent: toNumber(margin, undefined),
  max_rate_age_minutes: toNumber(age, undefined),
  fires_per_usdt: toNumber(fires, undefined),
  is_enabled: isEnabled,
  shadow_mode_enabled: isShadow,
})

/** Asks before the worth of a Fire changes: a missing digit would change every balance tenfold. */
function questionAbout(sent: FiatConfig, config: FiatConfig | null | undefined) {
  // An emptied field isn't sent and so changes nothing; it becomes 0 here and needs no question.
  const fires = toNumber(sent.fires_per_usdt, 0)
  // Without a stored value the platform's constant stands in, so typing that same number asks
  // nothing.
  const before = toNumber(config?.fires_per_usdt, PLATFORM_FIRES_PER_USD)
  if (!fires || fires === before) return undefined
  // If 100 Fires per dollar are stored and 10 is typed, the question says that 100 Fires will be
  // worth 10 dollars instead of 1.
  return `100 🔥 valdrán ${formatUsd(100 / fires)} en vez de ${formatUsd(100 / before)}, en todas las billeteras. ¿Guardar?`
}

/**
 * A dash means that the value isn't known yet, which is not the same as "No".
 */
const yesOrNo = (value: boolean | undefined) => (value === undefined ? '—' : value ? 'Sí' : 'No')

/**
 * Before the config arrives, the rate age and the peg show 30 and 100, while the switches and the
 * margin show a dash. The two scheduler lines are fixed text and don't follow the answer.
 */
function State({ of: fiat }: { of: FiatContext | undefined }) {
  const config = fiat?.config
  // The null keeps a margin of 0, which is a valid figure, apart from a missing one.
  const margin = toNumber(config?.margin_percent, null)
  return (
    <FigureLines
      of={[
        ['Habilitado', yesOrNo(config ? Boolean(config.is_enabled) : undefined)],
        ['Shadow mode', yesOrNo(config ? Boolean(config.shadow_mode_enabled) : undefined)],
        ['TTL tasas (min)', formatCount(config?.max_rate_age_minutes ?? 30)],
        ['Contexto degradado', yesOrNo(fiat?.isDegraded)],
        ['Usando fallback (BCV)', yesOrNo(fiat?.usedFallback)],
        ['Margen config (%)', margin === null ? '—' : formatAmount(margin)],
        ['Peg fuegos/USD', formatCount(config?.fires_per_usdt ?? 100)],
        ['Scheduler BCV', 'Diario 16:30 (hora servidor)'],
        ['Scheduler Binance', 'Cada 1 hora'],
      ]}
    />
  )
}

/** How the platform makes its rates: the current settings, and the form to change them. */
export function FiatSettings() {
  const read = useQuery(fiatQuery)
  const config = read.data?.config
  // Reads the settings again at the moment of asking, as the cached ones may be older than a
  // change made elsewhere. The result has the form's own shape, so the two can be compared field
  // by field.
  const readStored = async () => valuesOf((await readNow(fiatQuery)).config)
  const save = useAction({
    on: 'fiat:settings',
    does: 'save',
    // Compares with the config on screen, which is the value the admin believes to be replacing.
    question: (sent) => questionAbout(sent, config),
    // The form is declared further down, which works because this runs only when a save starts.
    // The written return type keeps TypeScript from having to infer save and form from each other.
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (sent: FiatConfig) => http.patch<unknown>('/api/admin/fiat/config', sent),
    refreshes: [fiatQuery.queryKey],
    // What is stored goes through sentOf as well, so a number that comes back as text still equals
    // the one sent.
    find: async (sent) => isStored(sent, sentOf(await readStored())),
    success: 'Configuración FIAT actualizada',
    failure: 'Error al actualizar configuración FIAT',
    // An emptied field then shows the stored value again.
    onSuccess: () => form.reset(),
  })
  const form = useStoredForm({
    stored: valuesOf(config),
    readStored,
    // The form is closed until the settings were read, as its empty switches would turn conversions off.
    isReady: Boolean(config),
    // Receives the form's text. Fields left empty become undefined here, and JSON leaves them out
    // of the PATCH.
    send: (values) => save.run(sentOf(values)),
  })
  return (
    <TitledCard title="Estado del Plugin FIAT">
      {hasFailed(read) && (
        <ReadFailure read={read} failure="No pudimos leer la configuración FIAT" />
      )}
      <State of={read.data} />
      <Form
        form={form}
        label="Configuración FIAT"
        isClosed={save.isClosed}
        className="grid gap-4 border-t border-line pt-4"
      >
        <div className="grid grid-cols-3 items-end gap-3 has-aria-invalid:items-start">
          <MoneyField isCompact label="Margen (%)" placeholder="" {...form.field('margin')} />
          <MoneyField
            isCompact
            decimals={0}
            label="TTL tasas (min)"
            placeholder=""
            {...form.field('age')}
          />
          <MoneyField isCompact label="Fuegos por 1 USD" placeholder="" {...form.field('fires')} />
        </div>
        <div className="flex flex-wrap gap-x-6">
          <Checkbox label="Plugin habilitado" {...form.toggle('isEnabled')} />
          <Checkbox label="Shadow mode" {...form.toggle('isShadow')} />
        </div>
        <ActionButton of={save} form={form} whom={null} busy="Guardando…">
          Guardar configuración
        </ActionButton>
      </Form>
    </TitledCard>
  )
}
