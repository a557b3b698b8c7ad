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
  /** Laid over the product's plan, or over the empty form. */
  edits: Partial<TravelPlanDraft>
  status: string
  /** There are changes that the device doesn't hold yet. */
  isUnstored?: boolean
}

/** Changes of a plan that the phone has dropped with the page. */
interface Dropped {
  productId: string
  typed: Editing['edits']
  /** What the same fields had held. */
  over: Editing['edits']
}

const keptEdits = typedInto(draftOf())
const droppedWork = record<Dropped>({ productId: asText, typed: keptEdits, over: keptEdits })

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
  // Without what was typed back: a colleague may have changed that meanwhile.
  const changes = fieldsWhere(edits, (name) => edits[name] !== known[name])
  const store = () => writeStored(keyOf(productId), { productId, ...draft })
  const forget = () => writeStored(keyOf(productId), null)

  // The draft above is not for a plan that exists already.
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
  // Whoever looks at an order before the plans are read still finds them later.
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
    /** They are offered again only where the phone has dropped the page: leaving loses them. */
    isUnsaved: plan !== undefined && hasAny(edits),
    edit: (typed: Editing['edits']) => {
      const next = { ...edits, ...typed }
      // What is typed back would hide, and undo, what a colleague puts there later.
      const changed = fieldsWhere(next, (name) => next[name] !== known[name])
      setEditing({ ...editing, edits: changed, isUnstored: true })
    },

    select: (next: string) => {
      if (next === productId || !mayLeave()) return
      if (isUnstored) store()
      // What was typed before any product was chosen is meant for the one chosen now.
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
      // What was typed while it was on its way stays.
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
