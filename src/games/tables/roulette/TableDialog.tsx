/*
 * Asks for the stakes of a new roulette table and creates it. Each change goes out as a whole new
 * request through `onChange` and comes back as a prop, so the form keeps no values of its own.
 * Submitting runs `creation` with the request as it then stands. One dialog serves both modes, and
 * solo play leaves out the table's name and the choice to make it public.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import type { useEnterRoom } from '@/games/rooms/stakes'
import { CURRENCIES } from '@/games/rooms/wager'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { WholeNumberField } from '@/ui/fields/WholeNumberField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { RouletteTableRequest } from '../rouletteRecords'

interface TableDialogProps extends DialogControl {
  /** Held by the lobby, so that it stays when the dialog closes. */
  request: RouletteTableRequest
  onChange: (request: RouletteTableRequest) => void
  /**
   * Comes from the caller like the request, so its state does not belong to this dialog.
   */
  creation: ReturnType<typeof useEnterRoom<RouletteTableRequest>>
}

export function TableDialog({ request, onChange, creation, ...control }: TableDialogProps) {
  // No field here changes the mode. In solo play the name and `is_public` are only hidden: the
  // request keeps them as they are.
  const isSolo = request.game_mode === 'solo'
  // Merges into the request of this render. Two calls before the next render would both start from
  // the same one, and the second would undo the first, so fields that change together belong in
  // one call.
  const set = (changes: Partial<RouletteTableRequest>) => onChange({ ...request, ...changes })
  // `initial` is empty because the values live in `request`. While `creation.open` is set, the
  // form does not count as ready.
  const form = useForm({ initial: {}, send: () => creation.run(request), isReady: !creation.open })
  return (
    <Dialog {...control} title={isSolo ? 'Jugar Solo' : 'Crear Mesa'}>
      <Form form={form}>
        <SegmentedChoice
          label="Moneda"
          options={CURRENCIES}
          value={request.currency_type}
          onChange={(currency_type) => set({ currency_type })}
        />
        <div className="grid grid-cols-2 items-end gap-3">
          <WholeNumberField
            label="Apuesta mínima"
            empty={1}
            value={request.min_bet}
            onChange={(amount) => set({ min_bet: Math.max(1, amount) })}
          />
          <WholeNumberField
            label="Apuesta máx. (Pleno)"
            empty={100}
            value={request.max_bet_straight}
            onChange={(amount) => set({ max_bet_straight: Math.max(1, amount) })}
          />
        </div>
        {!isSolo && (
          <>
            <TextField
              label="Nombre de la mesa"
              placeholder="Mi mesa de ruleta"
              value={request.name}
              onChange={(name) => set({ name })}
            />
            <Checkbox
              label="Mesa pública (visible en el lobby)"
              checked={request.is_public}
              onChange={(is_public) => set({ is_public })}
            />
          </>
        )}
        <OpenOutcome of={creation}>{() => 'La creación de tu mesa.'}</OpenOutcome>
        <DialogActions>
          <Button {...form.submitButton}>
            {form.isSending ? 'Creando...' : isSolo ? '¡Jugar!' : 'Crear Mesa'}
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
