import { useState } from 'react'
import type { DialogControl } from '@/core/dialogPile'
import { Form } from '@/core/Form'
import { OpenOutcome } from '@/core/OpenOutcome'
import { useForm } from '@/core/useForm'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/Dialog'
import { wholeNumber } from '@/ui/NumberField'
import { SegmentedChoice } from '@/ui/SegmentedChoice'
import { TextField } from '@/ui/TextField'
import { Checkbox } from '@/ui/Toggles'
import type { RouletteTableRequest } from '../rouletteRecords'
import type { useEnterRoom } from '../shared/stakes'
import { CURRENCIES } from '../shared/wager'

interface TableDialogProps extends DialogControl {
  /** The lobby holds it, so that it outlasts the dialog. */
  request: RouletteTableRequest
  onChange: (request: RouletteTableRequest) => void
  creation: ReturnType<typeof useEnterRoom<RouletteTableRequest>>
}

export function TableDialog({ request, onChange, creation, ...control }: TableDialogProps) {
  const isSolo = request.game_mode === 'solo'
  const set = (changes: Partial<RouletteTableRequest>) => onChange({ ...request, ...changes })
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
          <LimitField
            label="Apuesta mínima"
            value={request.min_bet}
            fallback={1}
            onChange={(min_bet) => set({ min_bet })}
          />
          <LimitField
            label="Apuesta máx. (Pleno)"
            value={request.max_bet_straight}
            fallback={100}
            onChange={(max_bet_straight) => set({ max_bet_straight })}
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

function LimitField(props: {
  label: string
  value: number
  /** What an empty field counts as. It shows only once the field is left. */
  fallback: number
  onChange: (value: number) => void
}) {
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <TextField
      label={props.label}
      inputMode="numeric"
      value={typed ?? String(props.value)}
      onChange={(text) => {
        setTyped(text)
        props.onChange(Math.max(1, wholeNumber(text) || props.fallback))
      }}
      onBlur={() => setTyped(null)}
    />
  )
}
