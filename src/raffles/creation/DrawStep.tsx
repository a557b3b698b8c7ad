/*
 * Draws the step that decides how the winner is picked: three choices, a date field under the
 * scheduled one, and a warning that fits the choice. The choice and the date live in the wizard's
 * form; only the earliest date is held here.
 */
import { Check } from 'lucide-react'
import { Fragment, useState } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { clockInVenezuela, isAbroad } from '@/core/dates/venezuela'
import { Notice } from '@/ui/Badge'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { TextField } from '@/ui/fields/TextField'
import type { StepProps } from './stepParts'

/**
 * The cards and the warning are both drawn from this list, and the const assertion types each
 * value as a literal the form can take.
 */
const DRAWS = [
  {
    value: 'automatic',
    label: 'Automático (Recomendado)',
    note: 'El ganador se elige automáticamente 10 segundos después de que se venda el último número',
    // The warning names the way to a fixed day: once the raffle exists, its host can't change this,
    // only cancel it.
    warning:
      'El sorteo se ejecutará automáticamente. No podrás cancelarlo una vez iniciado. Si quedan números sin vender, no hay sorteo: para un día fijo, elige «Manual».',
  },
  {
    value: 'scheduled',
    label: 'Fecha Programada',
    note: 'Elige una fecha y hora específica para realizar el sorteo',
    warning:
      'El sorteo se ejecutará en la fecha programada. Asegúrate de que todos los números estén vendidos para esa fecha.',
  },
  {
    value: 'manual',
    label: 'Manual',
    note: 'Tú decides cuándo elegir el ganador con un botón en la sala de la rifa',
    warning:
      'Tendrás control total sobre cuándo se elige el ganador, pero debes hacerlo manualmente.',
  },
] as const

export function DrawStep({ form }: StepProps) {
  // One value marks the chosen card, opens the date field and finds the warning. Choosing another
  // card sets only drawMode, so a date already entered isn't touched by that click.
  const { drawMode } = form.values
  // Read once, when the step is opened, so the field's minimum doesn't shift on each render. It is
  // the backend's time on Venezuela's clock, because the date is entered in that zone too; people
  // abroad get a hint saying so.
  const [earliest] = useState(() => clockInVenezuela(backendNow()))
  return (
    <>
      <p className="-mt-3 text-soft">Elige cómo se determinará el ganador de la rifa</p>
      <div className="grid gap-2">
        {DRAWS.map(({ value, label, note }) => (
          <Fragment key={value}>
            <ChoiceCard
              label={<span className="text-body">{label}</span>}
              note={note}
              mark={<Check />}
              isChosen={drawMode === value}
              onClick={() => form.set({ drawMode: value })}
            />
            {value === 'scheduled' && drawMode === value && (
              <TextField
                label="Fecha y Hora del Sorteo *"
                type="datetime-local"
                min={earliest}
                hint={isAbroad() && 'Hora de Venezuela'}
                className="my-1"
                {...form.field('scheduledDrawAt')}
              />
            )}
          </Fragment>
        ))}
      </div>
      <Notice tone="warning" title="Importante">
        {DRAWS.find(({ value }) => value === drawMode)?.warning}
      </Notice>
    </>
  )
}
