/*
 * Asks for the day and hour of a scheduled order, as text that the caller keeps. The year is
 * completed only on leaving the field, since doing so at each change would interfere with a year
 * that is half typed.
 */
import { withCentury } from '@/core/dates/dayRange'
import { hasPassed } from '@/core/dates/typedYear'
import { isAbroad } from '@/core/dates/venezuela'
import { TextField } from '@/ui/fields/TextField'
import { earliestSchedule } from './orderDetails'

/** The time for an order that isn't wanted at once. */
export const ScheduleField = ({
  value,
  onChange,
}: {
  /**
   * Empty when a date was asked for but not chosen yet. The summary renders this field only for a
   * value other than null.
   */
  value: string
  onChange: (time: string) => void
}) => (
  <TextField
    label="Fecha y hora del pedido"
    type="datetime-local"
    min={earliestSchedule()}
    hint={`${isAbroad() ? 'Hora de la tienda, en Venezuela. ' : ''}Programa tu pedido con al menos 1 hora de anticipación`}
    error={hasPassed(value) ? 'Ese día ya pasó: revisa el año.' : null}
    value={value}
    onChange={onChange}
    onBlur={() => onChange(withCentury(value))}
  />
)
