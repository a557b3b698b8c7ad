/*
 * Shows the form for a new bingo room and sends it to the server. `useForm` holds the typed values
 * and runs them through `misfit`; a submit goes to `creation.run`, which is set up to send with
 * `createRoom`. The room's code then reaches `onEntered`, which tells the parent and closes the
 * dialog. Amounts stay text until the request is built, so the check and the request both read
 * them through `numberIn`.
 */
import { paths } from '@/core/links/paths'
import { http } from '@/core/net/http'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { useEnterRoom } from '@/games/rooms/stakes'
import type { StakeCurrency } from '@/games/rooms/wager'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { hasFraction, wholeNumber } from '@/ui/fields/typedNumber'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { succeeded } from './bingo/queries'
import type { BingoMode, BingoPattern, BingoRoom } from './bingoRecords'

export interface BingoCreateRoomModalProps {
  show: boolean
  onClose: () => void
  /** Called with the new room's code, before `onClose`. */
  onSuccess: (roomCode: string) => void
}

/**
 * The three amounts are text, so that a field can be empty while it is edited. These values pass
 * their own checks, so the form can be sent untouched.
 */
const INITIAL = {
  mode: '75' as BingoMode,
  pattern_type: 'line' as BingoPattern,
  card_cost: '1',
  currency_type: 'fires' as StakeCurrency,
  max_players: '30',
  max_cards_per_player: '10',
  is_public: true,
}
const MODES = [
  { value: '75', label: '75 números (5×5 Clásico)' },
  { value: '90-in-5x5', label: '90 números (5×5 Ampliado) ⭐ NUEVO' },
  { value: '90', label: '90 números (9×3 Británico) - Solo Cartón Completo' },
] as const
const PATTERNS = [
  { value: 'line', label: 'Línea' },
  { value: 'corners', label: 'Esquinas' },
  { value: 'fullcard', label: 'Cartón Completo' },
] as const
const CURRENCIES = [
  { value: 'coins', label: 'Monedas' },
  { value: 'fires', label: 'Fuegos' },
] as const

/**
 * A blank field, or one with only spaces, gives null and not a number. `misfit` reads that null as
 * the minimum, while `createRoom` sends it as it is.
 */
const numberIn = (typed: string) => (typed.trim() === '' ? null : wholeNumber(typed))

/**
 * Returns the message to show under a field, or false when the amount fits. Both limits are
 * allowed values: with 2 and 30, "1" gives "Mínimo 2", "30" gives false and "31" gives "Máximo
 * 30".
 */
function misfit(typed: string, min: number, max = Infinity) {
  // Tested before the text becomes a whole number, because that step would lose the fraction and
  // hide the mistake.
  if (hasFraction(typed)) return 'Sin decimales'
  // A blank field takes the minimum here, so it raises no message: with a minimum of 2, blank
  // becomes 2, which is neither below 2 nor above the maximum.
  const number = numberIn(typed) ?? min
  if (number < min) return `Mínimo ${min}`
  return number > max && `Máximo ${max}`
}

async function createRoom(values: typeof INITIAL): Promise<string> {
  // The converted amounts must follow the spread, since later keys win; placed before it, they
  // would be overwritten by the typed text.
  const answer = await http.post<{ success: boolean; room: BingoRoom }>('/api/bingo/v2/rooms', {
    ...values,
    card_cost: numberIn(values.card_cost),
    max_players: numberIn(values.max_players),
    max_cards_per_player: numberIn(values.max_cards_per_player),
  })
  return succeeded(answer).room.code
}

export function BingoCreateRoomModal({ show, onClose, onSuccess }: BingoCreateRoomModalProps) {
  const creation = useEnterRoom({
    game: 'bingo',
    send: createRoom,
    path: paths.bingoRoom,
    success: '¡Sala creada exitosamente!',
    failure: 'Error al crear sala',
    onEntered(code) {
      onSuccess(code)
      onClose()
    },
  })
  const form = useForm({
    initial: INITIAL,
    // The cost per card has a minimum of 1 and no maximum, while players and cards per player are
    // bounded on both sides.
    check: (values) => ({
      card_cost: misfit(values.card_cost, 1),
      max_players: misfit(values.max_players, 2, 30),
      max_cards_per_player: misfit(values.max_cards_per_player, 1, 10),
    }),
    // Sending goes through `creation` and not straight to `createRoom`, so that its success and
    // failure texts, `onEntered` and the outcome shown in the form belong to one attempt. While
    // `creation.open` is set, the form isn't ready to send another.
    send: (values) => creation.run(values),
    isReady: !creation.open,
    dropsWork: true,
  })
  // This mode is played with the full card only. Choosing it writes `fullcard` in the same change
  // as the mode, and the pattern field is locked, so the two values can't disagree. Leaving the
  // mode unlocks the field but keeps `fullcard`, because the change then holds the mode alone.
  const isBritish = form.values.mode === '90'

  return (
    <Dialog isOpen={show} title="Crear Sala de Bingo" onClose={onClose}>
      <Form form={form}>
        <SelectField
          label="Modo"
          options={MODES}
          value={form.values.mode}
          onChange={(mode) =>
            form.set({ mode, ...(mode === '90' && { pattern_type: 'fullcard' }) })
          }
        />
        <SelectField
          label="Patrón de Victoria"
          hint={isBritish ? '(Fijo: Cartón Completo para modo británico)' : undefined}
          options={PATTERNS}
          disabled={isBritish}
          {...form.field('pattern_type')}
        />
        <div className="grid grid-cols-2 items-end gap-x-3 gap-y-4">
          <SelectField label="Moneda" options={CURRENCIES} {...form.field('currency_type')} />
          <TextField label="Costo por Cartón" inputMode="numeric" {...form.field('card_cost')} />
          <TextField
            label="Máximo de Jugadores"
            inputMode="numeric"
            {...form.field('max_players')}
          />
          <TextField
            label="Máximo Cartones por Jugador"
            inputMode="numeric"
            {...form.field('max_cards_per_player')}
          />
        </div>
        <Checkbox label="Sala Pública" {...form.toggle('is_public')} />
        <OpenOutcome of={creation}>{() => 'La creación de tu sala.'}</OpenOutcome>
        <DialogActions>
          <Button look="quiet" onClick={onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>{form.isSending ? 'Creando...' : 'Crear Sala'}</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
