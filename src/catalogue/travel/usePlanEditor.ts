import { useState } from 'react'
import { record, asText, typedInto } from '@/core/kept'
import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { fieldsWhere } from '@/core/writes/useForm'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { TravelPlan } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { useTimeout } from '@/ui/useTimeout'
import { draftOf, planIn, restored, type TravelPlanDraft } from './planDraft'

const AUTOSAVE_MS = 500

interface Editing {
  /** Empty while no product is chosen. */
  productId: string
  /** The typed fields, laid over the product's plan or an empty form. */
  edits: Partial<TravelPlanDraft>
  status: string
  /** Whether the device doesn't hold the latest changes yet. */
  isUnstored?: boolean
}

/** Changes to a stored plan that were lost when the phone dropped the page. */
interface Dropped {
  productId: string
  typed: Editing['edits']
  /** The stored values of the same fields at that time. */
  over: Editing['edits']
}

const keptEdits = typedInto(draftOf())
export const droppedWork = record<Dropped>({ productId: asText, typed: keptEdits, over: keptEdits })

const NOTHING: Editing = { productId: '', edits: {}, status: '' }
const hasAny = (edits: object) => Object.keys(edits).length > 0

/** The plan that is being edited, with its draft on this device. */
export function usePlanEditor(storeId: WireId, plans: readonly TravelPlan[]) {
  const keyOf = (productId: string) => `tq_travel_plan_draft:${storeId}:${productId || 'new'}`
  const planOf = (productId: string) => planIn(plans, productId)
  const opened = (productId: string, carried: Editing['edits'] = {}): Editing => {
    if (planOf(productId)) return { ...NOTHING, productId }
    const stored = restored(readStoredJson(keyOf(productId)))
    const status = hasAny(stored) ? 'Borrador recuperado' : ''
    return {
      productId,
      edits: { ...carried, ...stored },
      status,
      isUnstored: !status && hasAny(carried),
    }
  }

  const [editing, setEditing] = useState(() => opened(''))
  const { productId, edits, status, isUnstored } = editing
  const plan = planOf(productId)
  const known = draftOf(plan)
  const draft = { ...known, ...edits }
  // Fields that were typed back to their old value are no changes: a colleague may have changed them since.
  const changes = fieldsWhere(edits, (name) => edits[name] !== known[name])
  const store = () => writeStored(keyOf(productId), { productId, ...draft })
  const forget = () => writeStored(keyOf(productId), null)

  // Changes to a stored plan are kept here, as the draft above is only for new ones.
  const workName = `plan:${storeId}`
  const [dropped, setDropped] = useState(useWorkFromBefore(workName, droppedWork, AN_HOUR_MS))
  if (dropped && plans.length > 0) {
    setDropped(undefined)
    const stored = draftOf(planOf(dropped.productId))
    const found = fieldsWhere(dropped.typed, (name) => dropped.over[name] === stored[name])
    if (!productId && hasAny(found)) {
      setEditing({ productId: dropped.productId, edits: found, status: 'Borrador recuperado' })
    }
  }
  const over = fieldsWhere(known, (name) => name in changes)
  const isWork = plan !== undefined && hasAny(changes)
  // Dropped changes stay kept until the plans have been read, even if the user leaves before.
  useKeptWork<Dropped>(
    dropped ? null : workName,
    isWork ? { productId, typed: changes, over } : null,
  )

  const autosave = () =>
    setEditing({ productId, edits, status: store() ? 'Autoguardado local' : '' })
  useTimeout(editing.isUnstored ? AUTOSAVE_MS : null, autosave, editing)

  return {
    productId,
    plan,
    draft,
    changes,
    status,
    /** Whether leaving loses changes to a stored plan: only those of a dropped page come back. */
    isUnsaved: plan !== undefined && hasAny(edits),
    edit: (typed: Editing['edits']) => {
      const next = { ...edits, ...typed }
      // A field typed back to its old value is no change, and must not undo a colleague's later one.
      const changed = fieldsWhere(next, (name) => next[name] !== known[name])
      setEditing({ ...editing, edits: changed, isUnstored: true })
    },

    select: (next: string) => {
      if (next === productId || !mayLeave()) return
      if (isUnstored) store()
      // Fields typed before a product was chosen are taken over to the chosen one.
      const carried = productId ? restored({ total_capacity: draft.total_capacity }) : edits
      const nextEditing = opened(next, next ? carried : {})
      if (!productId && nextEditing.isUnstored) forget()
      setEditing(nextEditing)
    },
    saveDraft: () => {
      if (!store()) return void toast.error('No se pudo guardar el borrador local')
      setEditing({ productId, edits, status: 'Borrador guardado localmente' })
      toast.success('Borrador guardado')
    },
    discardDraft: () => {
      if (!forget()) return void toast.error('No se pudo descartar el borrador')
      setEditing({ productId, edits: {}, status: 'Borrador descartado' })
      toast.success('Borrador descartado')
    },
    clear: () =>
      setEditing(
        plan
          ? { productId, edits: {}, status: 'Cambios restaurados desde el plan' }
          : { ...NOTHING, isUnstored: true },
      ),
    markPublished: () => {
      forget()
      // Fields typed while the plan was being sent stay.
      setEditing((now) =>
        now.edits === edits ? { productId, edits: {}, status: 'Publicado / sincronizado' } : now,
      )
    },
    markDeleted: () => {
      forget()
      setEditing((now) => (now.productId === productId ? NOTHING : now))
    },
  }
}

export type PlanEditor = ReturnType<typeof usePlanEditor>
