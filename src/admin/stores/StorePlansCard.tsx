import { useQuery } from '@tanstack/react-query'
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/useCheckedWrite'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextArea } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import type { StorePlan, StorePlansConfig } from '../storeRecords'
import { storePlansQuery } from './queries'

const PLANS: Record<StorePlan, { name: string; usualPrice: number }> = {
  starter: { name: 'Starter', usualPrice: 29 },
  professional: { name: 'Professional', usualPrice: 79 },
  enterprise: { name: 'Enterprise', usualPrice: 199 },
}
const PLAN_IDS = Object.keys(PLANS) as StorePlan[]

type PlanValues = Record<StorePlan, { price: string; description: string }>

const forEachPlan = <Value,>(valueOf: (plan: StorePlan) => Value) =>
  Object.fromEntries(PLAN_IDS.map((plan) => [plan, valueOf(plan)])) as Record<StorePlan, Value>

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

/** Whether the platform sells stores, and for how much. */
export function StorePlansCard() {
  const read = useQuery(storePlansQuery)
  const readStored = async () => valuesOf(await readNow(storePlansQuery))
  const save = useAction({
    on: 'store-plans',
    does: 'save',
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (config: StorePlansConfig) => http.patch('/api/market/store-plans', config),
    refreshes: [storePlansQuery.queryKey],
    find: async (sent) => JSON.stringify(configOf(await readStored())) === JSON.stringify(sent),
    success: 'Configuración de venta de tiendas actualizada',
    failure: 'Error al actualizar venta de tiendas',
  })
  const form = useStoredForm({
    stored: valuesOf(read.data ?? {}),
    readStored,
    // The usual prices stand there until then, with the sale switched off.
    isReady: read.data !== undefined,
    send: (values) => save.run(configOf(values)),
  })
  const { isOn, plans } = form.values
  // On a phone the stores come first; the plans wait folded above them.
  const [isUnfolded, setIsUnfolded] = useState(false)
  const folded = isUnfolded ? '' : 'max-sm:hidden'
  const setPlan = (plan: StorePlan, change: Partial<PlanValues[StorePlan]>) =>
    form.set({ plans: { ...plans, [plan]: { ...plans[plan], ...change } } })

  return (
    <Card className="mb-6">
      <Form form={form} label="Venta de tiendas en el Market">
        <div className="flex flex-wrap items-center justify-between gap-x-4">
          <div className="relative flex min-h-11 items-center gap-3 max-sm:w-full">
            <h2 className="flex-1 text-section">Venta de tiendas en el Market</h2>
            <button
              type="button"
              aria-expanded={isUnfolded}
              aria-label="Ver los planes"
              className="after:absolute after:inset-0 sm:hidden"
              onClick={() => setIsUnfolded(!isUnfolded)}
            >
              <ChevronDown
                className={cx(
                  'size-5 text-faint transition-transform duration-150',
                  isUnfolded && 'rotate-180',
                )}
              />
            </button>
          </div>
          <Switch
            label={isOn ? 'Activada' : 'Desactivada'}
            disabled={read.data === undefined || save.isClosed}
            className={folded}
            {...form.toggle('isOn')}
          />
        </div>
        <div className={cx('grid', folded)}>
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
        </div>
        <ActionButton
          of={save}
          form={form}
          whom={null}
          look="quiet"
          busy="Guardando…"
          className={cx('justify-self-end', folded)}
        >
          Guardar configuración de venta de tiendas
        </ActionButton>
      </Form>
    </Card>
  )
}
