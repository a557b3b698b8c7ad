/*
 * Edits the switch that puts store plans on sale, and the price and description of each plan. The
 * stored config passes through `valuesOf` into form values, where prices are text, and goes back
 * through `configOf` when it is sent. The same two functions serve the check on whether a save
 * arrived, so a change to one of them must be matched in the other. The switch stands in the
 * card's header, outside the form element, but belongs to the same form values and is saved with
 * them.
 */
import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextArea } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import type { StorePlan, StorePlansConfig } from '../storeRecords'
import { storePlansQuery } from './queries'

/**
 * `usualPrice` fills in for a plan without a stored price. A stored price of 0 is kept, as `??`
 * replaces only null and undefined.
 */
const PLANS: Record<StorePlan, { name: string; usualPrice: number }> = {
  starter: { name: 'Starter', usualPrice: 29 },
  professional: { name: 'Professional', usualPrice: 79 },
  enterprise: { name: 'Enterprise', usualPrice: 199 },
}
/**
 * The order of the keys in `PLANS` is the order of the columns on the card.
 */
const PLAN_IDS = Object.keys(PLANS) as StorePlan[]

/**
 * The price stays text while it is edited, so that a half-typed or empty one can be held;
 * `configOf` makes the number.
 */
type PlanValues = Record<StorePlan, { price: string; description: string }>

/**
 * Builds a record with an entry for each plan in `PLAN_IDS`, which is what makes the cast true:
 * `Object.fromEntries` alone loses the key type.
 */
const forEachPlan = <Value,>(valueOf: (plan: StorePlan) => Value) =>
  Object.fromEntries(PLAN_IDS.map((plan) => [plan, valueOf(plan)])) as Record<StorePlan, Value>

/**
 * Accepts a config with parts missing, even an empty object, and still returns a complete set of
 * values. With `{}` the sale is off, the prices are 29, 79 and 199, and the descriptions are
 * empty.
 */
const valuesOf = ({ is_enabled, plans }: Partial<StorePlansConfig>) => ({
  isOn: Boolean(is_enabled),
  plans: forEachPlan((plan) => ({
    price: String(plans?.[plan]?.price_usd ?? PLANS[plan].usualPrice),
    description: plans?.[plan]?.description ?? '',
  })) satisfies PlanValues,
})

const configOf = ({ isOn, plans }: ReturnType<typeof valuesOf>): StorePlansConfig => ({
  is_enabled: isOn,
  plans: forEachPlan((plan) => ({
    price_usd: toNumber(plans[plan].price),
    description: plans[plan].description.trim(),
  })),
})

/** Whether the platform sells stores, and at what prices. */
export function StorePlansCard() {
  const read = useQuery(storePlansQuery)
  const readStored = async () => valuesOf(await readNow(storePlansQuery))
  const save = useAction({
    on: 'store-plans',
    does: 'save',
    // `form` is declared further down, which works because this function runs on a save, after the
    // render has set both constants. The written return type keeps TypeScript from having to infer
    // `save` and `form` from each other.
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (config: StorePlansConfig) => http.patch('/api/market/store-plans', config),
    refreshes: [storePlansQuery.queryKey],
    // The stored config is taken through `valuesOf` and `configOf` before the comparison, so both
    // texts have the same keys in the same order and the same defaults. Without this, a different
    // key order in the server's answer would make equal configs look different.
    find: async (sent) => JSON.stringify(configOf(await readStored())) === JSON.stringify(sent),
    success: 'Configuración de venta de tiendas actualizada',
    failure: 'Error al actualizar venta de tiendas',
  })
  const form = useStoredForm({
    stored: valuesOf(read.data ?? {}),
    readStored,
    // Until the plans are read, the form holds default prices with the sale off, which must not be saved.
    isReady: read.data !== undefined,
    send: (values) => save.run(configOf(values)),
  })
  const { isOn, plans } = form.values
  // Merges a change into one plan and copies the others, since `set` receives the whole `plans`
  // value. Setting the starter price to "35" leaves its description and the other two plans as
  // they were.
  const setPlan = (plan: StorePlan, change: Partial<PlanValues[StorePlan]>) =>
    form.set({ plans: { ...plans, [plan]: { ...plans[plan], ...change } } })

  return (
    <TitledCard
      title="Venta de tiendas en el Market"
      unfold="Ver los planes"
      beside={
        <Switch
          label={isOn ? 'Activada' : 'Desactivada'}
          disabled={read.data === undefined || save.isClosed}
          {...form.toggle('isOn')}
        />
      }
    >
      <Form form={form} label="Venta de tiendas en el Market">
        <Loaded read={read} failure="No pudimos cargar los planes de venta">
          {() => (
            <div className="grid gap-4 lg:grid-cols-3">
              {PLAN_IDS.map((plan) => {
                const { name } = PLANS[plan]
                return (
                  <div key={plan} role="group" aria-label={name} className="grid gap-3">
                    <h3 className="font-semibold">{name}</h3>
                    <MoneyField
                      isCompact
                      label="Precio USD"
                      sign="$"
                      error={form.errorOf(`plans.${plan}.price`)}
                      value={plans[plan].price}
                      onChange={(price) => setPlan(plan, { price })}
                    />
                    <TextArea
                      label="Descripción"
                      rows={2}
                      maxLength={2000}
                      placeholder={`Beneficios del plan ${name}`}
                      error={form.errorOf(`plans.${plan}.description`)}
                      value={plans[plan].description}
                      onChange={(description) => setPlan(plan, { description })}
                    />
                  </div>
                )
              })}
            </div>
          )}
        </Loaded>
        <ActionButton
          of={save}
          form={form}
          whom={null}
          look="quiet"
          busy="Guardando…"
          className="justify-self-end"
        >
          Guardar configuración de venta de tiendas
        </ActionButton>
      </Form>
    </TitledCard>
  )
}
