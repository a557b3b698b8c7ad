/*
 * Edits one travel plan and creates, updates or deletes it. The draft lives in the editor passed
 * in, so the fields read from it and report each edit to it. A save needs a chosen product and a
 * draft without objections, then a confirmation if sold seats would move, and then runs the write.
 * For a past departure with sold seats, a further box offers to take those travellers along to the
 * new date. The editor is told of a save or a deletion after the write has succeeded.
 */
import { Trash2 } from 'lucide-react'
import { useId, useState } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { formatDateTime } from '@/core/format'
import { like } from '@/core/kept'
import { digitsOf } from '@/core/typedNumbers'
import { Form } from '@/core/writes/Form'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { Product, Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { toast } from '@/ui/overlays/toast'
import {
  bodyOf,
  clockTimeOf,
  firstObjection,
  leftBehind,
  pastDoubt,
  questionBeforeMoving,
} from './planDraft'
import { PLAN_SECTIONS, type PlanField } from './planFields'
import { usePlanWrites } from './queries'
import type { PlanEditor } from './usePlanEditor'

export function PlanForm({
  store,
  editor,
  choices,
  haveChoicesFailed,
}: {
  store: Store
  editor: PlanEditor
  /** The services that can get this plan. */
  choices: Product[]
  haveChoicesFailed: boolean
}) {
  const { productId, plan, draft, changes, isUnsaved } = editor
  const id = useId()
  const { create, update, remove } = usePlanWrites(store)
  // One button serves both writes, so either of them makes it busy.
  const isSaving = create.isRunning || update.isRunning
  // Checked every second, as the departure's time may pass between the typing and the save.
  const left = leftBehind(plan, draft, useNow(1000, backendNow))
  // The tick holds only for this departure: the next one may leave as planned.
  const departure = `${productId} ${plan?.departure_at}`
  // The tick is kept too: a new date that comes back without it would leave the travellers behind.
  const workName = `called-off:${store.id}`
  // What is kept is the departure's own text and not a mere yes, so a tick that comes back while
  // another plan is open does not count for that one.
  const ticked = useWorkFromBefore(workName, like({ departure: '' }), AN_HOUR_MS)
  const [calledOff, setCalledOff] = useState(ticked?.departure ?? '')
  // Clearing the tick sets '', which hands over null, so there is no tick left to keep.
  useKeptWork(workName, calledOff ? { departure: calledOff } : null)
  // Both parts are needed. If the offer is gone, for example because the old date was put back, a
  // remaining tick has no effect. If the tick was set for "7 2026-02-13T08:00" and product 8 is
  // now selected, the texts differ and it has none either.
  const keepsTravellers = left !== null && calledOff === departure

  const submit = async (element: HTMLFormElement) => {
    // The product is not part of the draft, so firstObjection can't miss it and it is checked
    // here. Its name is the one given to the select below, for the focus to find.
    const objection = productId
      ? firstObjection(draft)
      : { name: 'product', text: 'Selecciona un producto servicio para el plan' }
    if (objection) {
      toast.error(objection.text)
      // Looks the field up by its name attribute, so an objection's name has to be the name its
      // input was given.
      element.querySelector<HTMLElement>(`[name=${objection.name}]`)?.focus()
      return
    }
    // Asked after the objections, so that nobody confirms a move that is then refused for another
    // field. A new plan has no sold seats and gets no question.
    const question = questionBeforeMoving(plan, draft)
    if (question && !window.confirm(question)) return
    // An existing plan sends its changes together with the plan they were typed over. A new one
    // has nothing to lay changes on, so its whole draft is turned into a body.
    const isSaved = plan
      ? update.run({ productId, shown: plan, changes, keepsTravellers })
      : create.run({ productId, data: bodyOf(draft) })
    // After a failed write the draft is not marked as published.
    if (await isSaved) editor.markPublished()
  }
  const deletePlan = async () => {
    // Names the departure, as the plan's name is out of sight, and several plans may share it.
    const which = [plan?.product_name, formatDateTime(clockTimeOf(plan?.departure_at))]
    // A missing name or departure is dropped before joining, so no lone dot is left in the
    // question.
    const question = `¿Eliminar este plan de viaje?\n${which.filter(Boolean).join(' · ')}`
    // The order matters: without a yes nothing is sent, and without a successful removal the
    // editor keeps the plan.
    if (window.confirm(question) && (await remove.run(productId))) editor.markDeleted()
  }

  return (
    <Form form={{ id, isUnsaved, submit }} label="Plan de viaje" className="grid grid-cols-1 gap-4">
      {PLAN_SECTIONS.map(({ title, fields }, place) => (
        <Card key={title} className="grid grid-cols-1 gap-4 @lg:grid-cols-2">
          <h3 className="col-span-full text-section">{title}</h3>
          {place === 0 && (
            <SelectField
              label="Producto servicio"
              name="product"
              placeholder="Selecciona un producto"
              error={haveChoicesFailed ? 'No se pudieron cargar los productos' : null}
              options={choices.map((one) => ({ value: String(one.id), label: one.name }))}
              value={productId}
              onChange={editor.select}
            />
          )}
          {fields.map((field) => (
            <PlanInput key={field[0]} {...{ field, editor }} />
          ))}
        </Card>
      ))}
      <Card className="grid gap-1">
        <Checkbox
          label="Plan activo para reservas"
          checked={draft.is_active}
          onChange={(is_active) => editor.edit({ is_active })}
        />
        <Checkbox
          label="Publicar en tienda pública / mercado"
          checked={draft.is_public_visible}
          onChange={(is_public_visible) => editor.edit({ is_public_visible })}
        />
        {left && (
          <Checkbox
            label={left}
            checked={keepsTravellers}
            onChange={(isOff) => setCalledOff(isOff ? departure : '')}
          />
        )}
        <div className="flex flex-wrap gap-3 pt-3 *:grow">
          <Button type="submit" isBusy={isSaving}>
            {isSaving ? 'Guardando…' : plan ? 'Actualizar plan' : 'Crear plan'}
          </Button>
          <Button look="quiet" onClick={editor.discardDraft}>
            Descartar borrador
          </Button>
          {plan && (
            <Button
              look="danger"
              icon={<Trash2 />}
              isBusy={remove.isRunning}
              onClick={() => void deletePlan()}
            >
              Eliminar
            </Button>
          )}
        </div>
      </Card>
    </Form>
  )
}

/**
 * Draws one field of the draft by its kind. The draft holds each of these fields as text, even
 * numbers and JSON, and they are turned into values when the plan is checked or sent.
 */
function PlanInput({
  field: [name, kind, label, placeholder],
  editor,
}: {
  field: PlanField
  editor: PlanEditor
}) {
  // A count keeps its digits alone, so "1.200" is held as "1200".
  const onChange = (text: string) =>
    editor.edit({ [name]: kind === 'count' ? digitsOf(text) : text })
  const props = { name, label, placeholder, value: editor.draft[name], onChange }
  switch (kind) {
    case 'text':
      return <TextField {...props} />
    case 'link':
      return <TextField {...props} inputMode="url" />
    case 'count':
      return <TextField {...props} inputMode="numeric" />
    // The warning says that nobody can book, which depends on the departure and the booking
    // deadline. A return in the past is therefore left without it.
    case 'moment':
      return (
        <TextField
          {...props}
          type="datetime-local"
          doubt={name !== 'return_at' && pastDoubt(props.value)}
        />
      )
    // Both are edited as raw JSON, where a spelling check would underline the keys and a fixed
    // width keeps the indentation readable.
    case 'list':
    case 'object':
      return <TextArea {...props} spellCheck={false} className="[&_textarea]:font-mono" />
    // The remaining kinds are plain text over several lines. For 'lines', each line that isn't
    // blank becomes an entry of its own.
    default:
      return <TextArea {...props} />
  }
}
