/*
 * Draws the inputs of a gift rule and holds no state of its own: values come from the form that
 * the caller passes in, and edits go back into it. Plain fields are wired by spreading form.field
 * or form.toggle. The segment is wired by hand, because the form stores an object while the select
 * deals in its type alone. Both selects get their choices through optionsOf, so a stored value
 * outside the known lists remains selectable.
 */
import type { FormOf } from '@/core/writes/useForm'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { WholeNumberField } from '@/ui/fields/WholeNumberField'
import type { WelcomeEventFields } from '../giftRecords'
import { NEW_EVENT, segmentOf } from './eventDraft'
import { EVENT_TYPES, eventTypeName, SEGMENTS } from './eventTexts'

/** The options of a choice. A stored value that isn't among them is added, so that it can stay. */
const optionsOf = (
  names: Record<string, string>,
  current: string,
  nameOf = (value: string) => value,
) =>
  Object.entries({ ...names, ...(!(current in names) && { [current]: nameOf(current) }) }).map(
    ([value, label]) => ({ value, label }),
  )

/**
 * Reduces SEGMENTS to the shape optionsOf takes, type to form label: inactive becomes 'Inactivos'.
 * A stored type that isn't a key here, such as 'vip', is added to the select under its own name.
 */
const SEGMENT_OPTIONS = Object.fromEntries(
  Object.entries(SEGMENTS).map(([type, { option }]) => [type, option]),
)

export function EventFields({
  form,
  isNew,
}: {
  /**
   * Shared with whoever owns the form, so sending and resetting happen there.
   */
  form: FormOf<WelcomeEventFields>
  /** Whether to show examples and hints. */
  isNew: boolean
}) {
  const { event_type, target_segment } = form.values
  // A segment without a type is shown as 'all'. This affects the display only: the stored object
  // stays as it is until another choice is made, and then segmentOf keeps its other keys, such as
  // days.
  const segment = target_segment.type || 'all'
  return (
    <>
      <TextField
        label="Nombre del Evento *"
        placeholder={isNew ? 'Ej: Bono de Bienvenida' : undefined}
        {...form.field('name')}
      />
      <TextArea
        label="Mensaje"
        placeholder={isNew ? '¡Bienvenido a TarvoQOR! Disfruta de tu regalo...' : undefined}
        {...form.field('message')}
      />
      <div className="grid grid-cols-2 gap-4">
        <WholeNumberField label="🪙 Coins" empty={0} {...form.field('coins_amount')} />
        <WholeNumberField label="🔥 Fires" empty={0} {...form.field('fires_amount')} />
      </div>
      <div className="grid gap-4 sm:grid-cols-2">
        <SelectField
          label="Tipo de Evento"
          options={optionsOf(EVENT_TYPES, event_type, eventTypeName)}
          {...form.field('event_type')}
        />
        <SelectField
          label="Segmento"
          options={optionsOf(SEGMENT_OPTIONS, segment)}
          hint={isNew && SEGMENTS[segment]?.hint}
          error={form.errorOf('target_segment')}
          value={segment}
          onChange={(type) => form.set({ target_segment: segmentOf(type, target_segment) })}
        />
      </div>
      <div className="grid grid-cols-3 gap-3">
        <WholeNumberField
          label="Max Claims"
          placeholder="Ilimitado"
          empty={null}
          {...form.field('max_claims')}
        />
        <WholeNumberField
          label="Max x Usuario"
          placeholder="1"
          empty={null}
          {...form.field('max_per_user')}
        />
        <WholeNumberField
          label="Expira (hrs)"
          empty={NEW_EVENT.expires_hours}
          {...form.field('expires_hours')}
        />
        <p className="col-span-full text-note text-soft">
          «Expira» son las horas que tiene cada quien para aceptar. El evento sigue hasta que lo
          desactives.
        </p>
      </div>
      <div className="grid sm:grid-cols-2">
        <Checkbox label="Requiere aceptación" {...form.toggle('require_claim')} />
        <Checkbox label="Envío automático" {...form.toggle('auto_send')} />
      </div>
    </>
  )
}
