/*
 * Shows a store's marketing plan and lets the team edit it in a draft that is kept for an hour.
 * The stored plan, the draft and the plan last seen are held apart. On submit the stored plan is
 * read again and compared with the other two, and the draft is written only if nobody else's text
 * would be lost unnoticed.
 */
import { useState } from 'react'
import { Form } from '@/core/writes/Form'
import { readFirst } from '@/core/writes/readFirst'
import { readNow } from '@/core/writes/storedNow'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { TextArea } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import { useStoreUpdate } from '../settings/useSettingsForm'
import { planOf } from './values'

const NEWER =
  'Otra persona guardó este plan mientras escribías: lo ves arriba. Guarda otra vez para dejar lo tuyo.'

export function MarketingPlanCard({ store }: { store: Store }) {
  const plan = planOf(store.settings)
  // The plan as it was when the typing began: a colleague's may have been read since.
  const [seen, setSeen] = useState(plan.text)
  const save = useStoreUpdate(store, {
    success: 'Configuración actualizada',
    failure: 'Error al actualizar configuración de tienda',
  })
  const form = useKeptForm({
    keptAs: `marketing-plan:${store.id}`,
    lastsMs: AN_HOUR_MS,
    initial: { draft: plan.text },
    send: async ({ draft }) => {
      // The whole team edits this plan, so a newer one must not be overwritten unseen.
      const now = await readFirst(() => readNow(storeQueries.owner(store.slug))).catch(() => null)
      const stored = now?.store ? planOf(now.store.settings).text : plan.text
      // Saving goes ahead if the stored plan is the one seen, or already equals the draft. With A
      // seen, B stored and C typed, the first attempt is refused and B becomes the one seen, so a
      // second attempt saves C.
      if (![seen, draft].includes(stored)) {
        setSeen(stored)
        form.refuse('draft', NEWER)
        return false
      }
      // A draft of nothing but spaces clears the plan; any other is stored with its spaces and
      // line breaks.
      const marketing_plan = draft.trim() ? draft : null
      if (!(await save.run({ settings_patch: { marketing_plan } }))) return false
      setSeen(draft)
    },
  })
  // Follows the stored plan as long as nothing is typed. Setting state while rendering is fine
  // here, because the condition no longer holds on the next pass.
  if (!form.isChanged && seen !== plan.text) setSeen(plan.text)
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
