/*
 * Creates and edits the rules by which users get gifts automatically. Both dialogs draw the same
 * EventDialog and share its checks, but they keep their drafts differently: a new rule has a
 * single draft, while each stored rule has its own, tied to its id. Before an edit is sent,
 * form.refuseIfChanged runs, so that a rule changed elsewhere isn't overwritten unnoticed. After
 * either save, the list of rules is refreshed and the dialog closes.
 */
import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { type FormOf } from '@/core/writes/useForm'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Dialog } from '@/ui/overlays/Dialog'
import type { TargetSegment, WelcomeEvent, WelcomeEventFields } from '../giftRecords'
import { SaveActions } from '../shared/SaveActions'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import { useStoredRow } from '../shared/useStoredRow'
import { draftOf, holds, NEW_EVENT } from './eventDraft'
import { EventFields } from './EventFields'
import { eventTypeName, SEGMENTS } from './eventTexts'
import { belowOne, belowZero } from './giftAmounts'
import { welcomeEventsQuery } from './queries'

/**
 * Turns the coded fields into readable text for useStoredForm. The keys must match the field names
 * of WelcomeEventFields.
 */
const says = {
  event_type: eventTypeName,
  // A segment without a type reads as 'all', so {} shows the option for all users. A type that
  // SEGMENTS doesn't know is shown as it is.
  target_segment: ({ type = 'all' }: TargetSegment) => SEGMENTS[type]?.option ?? type,
}

const refreshes = [welcomeEventsQuery.queryKey] as const

/**
 * Amounts may be 0, but limits and hours that are set start at 1. Fields not named here, such as
 * message and priority, get no check.
 */
const check = (fields: WelcomeEventFields) => ({
  name: !fields.name && 'Escribe un nombre',
  coins_amount: belowZero(fields.coins_amount),
  fires_amount: belowZero(fields.fires_amount),
  max_claims: belowOne(fields.max_claims),
  max_per_user: belowOne(fields.max_per_user),
  expires_hours: belowOne(fields.expires_hours),
})

/**
 * The common frame of both dialogs. SaveActions sits outside the Form element, so it gets the same
 * form and action through its props.
 */
function EventDialog({
  title,
  form,
  save,
  button,
  busy,
  isNew = false,
  ...control
}: DialogControl & {
  title: string
  form: FormOf<WelcomeEventFields>
  save: ReturnType<typeof useAction<WelcomeEventFields>>
  button: string
  busy: string
  /**
   * Also suppresses the note about restored changes, which is meant for edits of a stored rule.
   */
  isNew?: boolean
}) {
  return (
    <Dialog
      {...control}
      ignoresBackdrop
      title={title}
      note={!isNew && form.isRestored && UNSAVED}
      width="wide"
    >
      <Form form={form} isClosed={save.isClosed}>
        <EventFields form={form} isNew={isNew} />
      </Form>
      <SaveActions
        of={save}
        form={form}
        what={`El evento «${form.values.name}»`}
        busy={busy}
        onCancel={control.onClose}
      >
        {button}
      </SaveActions>
    </Dialog>
  )
}

/** Creates a rule. The fields stay until it is sent, even if the dialog is closed meanwhile. */
export function CreateEventDialog(control: DialogControl) {
  const create = useAction({
    on: 'welcome-event:new',
    does: 'create',
    send: (fields: WelcomeEventFields) => http.post<unknown>('/api/admin/welcome/events', fields),
    refreshes,
    ...byNewRow({
      read: () => readNow(welcomeEventsQuery),
      fits: (event, sent: WelcomeEventFields) => holds(event, sent),
    }),
    success: '✅ Evento creado exitosamente',
    failure: 'Error al crear evento',
    // The draft is cleared only on success, so a failed or cancelled creation keeps what was
    // typed.
    onSuccess: () => {
      form.reset()
      control.onClose()
    },
  })
  const form = useKeptForm({
    keptAs: 'new-event',
    initial: NEW_EVENT,
    check,
    send: create.run,
    dropsWork: true,
  })
  return (
    <EventDialog
      {...control}
      {...{ form, save: create }}
      isNew
      title="✨ Crear Nuevo Evento"
      button="Crear Evento"
      busy="Creando..."
    />
  )
}

export function EditEventDialog({ event, ...control }: DialogControl & { event: WelcomeEvent }) {
  // When called without a row, the draft comes from the event that the dialog was opened with.
  const inList = useStoredRow(welcomeEventsQuery, event, (row = event) => draftOf(row))
  const save = useAction({
    on: `welcome-event:${event.id}`,
    does: 'edit',
    // The arrow function delays the access to form, which is declared further down. The written
    // return type keeps TypeScript from having to infer save and form from each other.
    before: (): Promise<void> => form.refuseIfChanged(),
    // Sends the complete set of fields even though the method is PATCH.
    send: (fields: WelcomeEventFields) =>
      http.patch<unknown>(apiPath`/api/admin/welcome/events/${event.id}`, fields),
    refreshes,
    // Counts as saved only if the row with this id now holds the sent values. A row that is
    // missing or differs gives false.
    find: async (sent) =>
      (await readNow(welcomeEventsQuery)).some(
        (one) => sameId(one.id, event.id) && holds(one, sent),
      ),
    success: '✅ Evento actualizado',
    failure: 'Error al actualizar evento',
    onSuccess: control.onClose,
  })
  // The id in keptAs separates the drafts, so unsaved changes to one rule never turn up in
  // another.
  const form = useStoredForm({
    ...inList,
    // Kept while the message is copied from a chat.
    keptAs: `event:${event.id}`,
    lastsMs: AN_HOUR_MS,
    isOpen: control.isOpen,
    says,
    check,
    send: save.run,
  })
  return (
    <EventDialog
      {...control}
      {...{ form, save }}
      title="⚙️ Editar Evento"
      button="Guardar Cambios"
      busy="Guardando..."
    />
  )
}
