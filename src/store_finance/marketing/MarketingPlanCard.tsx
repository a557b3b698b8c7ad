import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { TextArea } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import { useStoreUpdate } from '../settings/useSettingsForm'
import { planOf } from './values'

export function MarketingPlanCard({ store }: { store: Store }) {
  const plan = planOf(store.settings)
  const save = useStoreUpdate(store, {
    success: 'Configuración actualizada',
    failure: 'Error al actualizar configuración de tienda',
  })
  const form = useKeptForm({
    keptAs: `marketing-plan:${store.id}`,
    lastsMs: AN_HOUR_MS,
    initial: { draft: plan.text },
    send: ({ draft }) =>
      save.run({ settings_patch: { marketing_plan: draft.trim() ? draft : null } }),
  })
  return (
    <TitledCard title="Plan de marketing">
      <p
        className={cx(
          'rounded-field bg-raised p-4 wrap-anywhere whitespace-pre-wrap',
          plan.text ? plan.isJson && 'font-mono text-note' : 'text-soft',
        )}
      >
        {plan.text ||
          'Aún no hay un plan de marketing guardado. Puedes usar el editor de abajo para definir uno.'}
      </p>
      <Form form={form} label="Editor del plan" className="grid gap-3">
        <TextArea
          label="Editor de plan de marketing (solo visible para el equipo de la tienda)."
          placeholder="Ej: Objetivos de la campaña, calendario de lanzamientos, mensajes clave..."
          {...form.field('draft')}
        />
        <Button look="quiet" className="@lg:justify-self-end" {...form.submitButton}>
          {form.isSending ? 'Guardando…' : 'Guardar plan de marketing'}
        </Button>
      </Form>
    </TitledCard>
  )
}
