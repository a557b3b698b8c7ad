/*
 * Draws the subscription part of the store settings, bound to the form that the dialog owns. When
 * `isEditable` is false the values stay in view with a note, and the fields are locked. The
 * locking is for display; the dialog leaves the subscription out of the payload by passing the
 * same condition to `saveOf`.
 */
import { hasPassed } from '@/core/dates/typedYear'
import type { FormOf } from '@/core/writes/useForm'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import type { StoredStoreValues } from './storeValues'

/**
 * Also used by the settings dialog to name a changed state, so a value added here gets its label
 * in both places.
 */
export const SUBSCRIPTION_STATES = [
  { value: 'active', label: 'Activa' },
  { value: 'grace_period', label: 'Período de gracia' },
  { value: 'inactive', label: 'Inactiva' },
]

/** The store's subscription. Only the platform's owner can change it. */
export const SubscriptionFields = ({
  form,
  isEditable,
}: {
  form: FormOf<StoredStoreValues>
  /**
   * Locks the select and the date with `disabled`, and the two number fields with `readOnly`,
   * which still lets their text be focused and copied. A date that has passed raises a doubt
   * beside the field, not an error.
   */
  isEditable: boolean
}) => (
  <Section title="Suscripción">
    {!isEditable && (
      <p className="text-note text-soft">
        Solo Mavo puede modificar estos valores. Aquí se muestran en modo lectura.
      </p>
    )}
    <div className="grid gap-3 sm:grid-cols-2">
      <SelectField
        label="Estado"
        options={SUBSCRIPTION_STATES}
        disabled={!isEditable}
        {...form.field('subscription_status')}
      />
      <TextField
        label="Próxima fecha de vencimiento"
        type="date"
        max="9999-12-31"
        disabled={!isEditable}
        doubt={hasPassed(form.values.due_date) && 'Esta fecha ya pasó.'}
        {...form.field('due_date')}
      />
      <TextField
        label="Días de gracia"
        inputMode="numeric"
        readOnly={!isEditable}
        {...form.field('grace_days')}
      />
      <TextField
        label="Notificar días antes"
        inputMode="numeric"
        readOnly={!isEditable}
        {...form.field('notify_days')}
      />
    </div>
  </Section>
)
