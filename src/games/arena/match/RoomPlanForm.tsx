/*
 * Lets the player set up a room and hands the finished plan to the caller, which creates it. The
 * plan is one state object: each field shows its part of it and writes changes back through one
 * merging function. Submitting passes on the object as it stands.
 */
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { Checkbox } from '@/ui/fields/Toggles'
import { WholeNumberField } from '@/ui/fields/WholeNumberField'
import type { RoomPlan } from './customRoom'
import { shownName } from './names'

/**
 * The const assertion keeps the values as literals instead of plain strings, so that a chosen one
 * fits the plan's mode.
 */
const MODES = [
  { value: 'free', label: 'Gratis' },
  { value: 'fires', label: 'Apuesta Fuegos' },
  { value: 'coins', label: 'Apuesta Coins' },
] as const
/**
 * The plan's starting map must be one of these values, or the field starts on a map that isn't
 * among its options.
 */
const MAPS = ['nebula_station'].map((value) => ({ value, label: shownName(value) }))
const LEAST_BET = 10

export function RoomPlanForm({
  isCreating,
  onCreate,
  onCancel,
}: {
  isCreating: boolean
  onCreate: (plan: RoomPlan) => void
  onCancel: () => void
}) {
  // The bet is kept while its field is hidden: a player who enters 80, changes to free and then
  // back to a bet finds 80 again. A free plan therefore still carries a bet_amount when it is
  // handed over.
  const [plan, setPlan] = useState<RoomPlan>({
    mode: 'free',
    bet_amount: 50,
    fill_with_bots: false,
    map_name: 'nebula_station',
  })
  // Merges into the plan of the current render. Two calls within one event would both start from
  // that plan, and the second would undo the first, so changes that belong together must go in one
  // call.
  const set = (changes: Partial<RoomPlan>) => setPlan({ ...plan, ...changes })
  return (
    <Card>
      <form
        className="grid gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew, losing
          // the app's state.
          event.preventDefault()
          onCreate(plan)
        }}
      >
        <h2 className="text-section">Configurar Sala</h2>
        <SegmentedChoice
          label="Modo"
          options={MODES}
          value={plan.mode}
          onChange={(mode) => set({ mode })}
        />
        {plan.mode !== 'free' && (
          <WholeNumberField
            label="Apuesta por jugador"
            empty={0}
            hint={`Mínimo ${LEAST_BET}`}
            value={plan.bet_amount}
            onChange={(bet_amount) => set({ bet_amount })}
          />
        )}
        <SelectField
          label="Mapa"
          options={MAPS}
          value={plan.map_name}
          onChange={(map_name) => set({ map_name })}
        />
        <Checkbox
          label="Completar con bots si faltan jugadores"
          checked={plan.fill_with_bots}
          onChange={(fill_with_bots) => set({ fill_with_bots })}
        />
        <div className="flex justify-end gap-3">
          <Button look="quiet" onClick={onCancel}>
            Cancelar
          </Button>
          <Button type="submit" isBusy={isCreating}>
            Crear
          </Button>
        </div>
      </form>
    </Card>
  )
}
