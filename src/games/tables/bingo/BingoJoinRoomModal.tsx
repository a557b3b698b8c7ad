/*
 * Shows a room's terms, lets the user choose a number of cards and buys them with the 'join'
 * purchase. The chosen count is limited first, then priced, and the total is checked against the
 * user's fires before anything is sent. A completed purchase shows a toast, tells the parent the
 * room's code and closes the dialog.
 */
import { useState } from 'react'
import { WhoseBalance } from '@/core/money/WhoseBalance'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { LackOfFires, useLackOfFires } from '@/games/rooms/LackOfFires'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import type { BingoRoom } from '../bingoRecords'
import { Facts } from './Facts'
import { priceIn } from './texts'
import { useCardPurchase } from './writes'

/** Buys the first cards of a room. */
export function BingoJoinRoomModal({
  show,
  room,
  onClose,
  onSuccess,
}: {
  show: boolean
  room: BingoRoom
  onClose: () => void
  onSuccess?: (roomCode: string) => void
}) {
  // A room that gives no maximum allows one card.
  const limit = room.max_cards_per_player ?? 1
  const [wanted, setWanted] = useState(1)
  // Limited on each render and not in the state, so the field, the total and the purchase agree
  // even if the room's maximum changes while the dialog is open: with 5 wanted and a limit that
  // drops to 4, all three use 4.
  const count = Math.min(wanted, limit)
  const join = useCardPurchase('join', {
    failure: 'Error al unirse a la sala',
    // The code comes from the purchase and not from the `room` prop, so `onSuccess` gets the room
    // that the cards were bought for.
    onBought({ code }) {
      toast.success('¡Te has unido a la sala!')
      onSuccess?.(code)
      onClose()
    },
  })
  const lack = useLackOfFires()
  const total = toNumber(room.card_cost) * count
  // The form has no values of its own, because the count lives in `wanted`; it supplies the
  // sending state and the submit button. It isn't ready while `join.open` is set.
  const form = useForm({
    initial: {},
    // The order matters: when `lack.stops` returns true, `&&` ends with false and `join.run` is
    // never called.
    send: async () =>
      !lack.stops(room.currency_type, total) &&
      (await join.run({ code: room.code, cards_count: count })),
    isReady: !join.open,
  })
  // The purchase dialog hides while `lack` is open, so the two don't overlap. The chosen count
  // survives this, since its state belongs to this component and not to the dialog.
  return (
    <>
      <Dialog isOpen={show && !lack.isOpen} title="Unirse a Sala" onClose={onClose}>
        <Form form={form}>
          <Facts
            rows={{
              Código: room.code,
              Host: room.host_name,
              Modo: `${room.mode ?? '-'} números`,
              Patrón: room.pattern_type,
              'Costo por cartón': priceIn(room, room.card_cost),
              Jugadores: `${room.player_count ?? 0}/${room.max_players ?? '-'}`,
            }}
          />
          <NumberField
            label="¿Cuántos cartones quieres comprar?"
            hint={`Máximo ${limit} cartones`}
            min={1}
            max={limit}
            value={count}
            onChange={setWanted}
          />
          <DialogPoint className="flex items-baseline justify-between rounded-field bg-raised p-3">
            Total a pagar: <b className="text-title">{priceIn(room, total)}</b>
          </DialogPoint>
          <WhoseBalance />
          <OpenOutcome of={join}>
            {({ code }) => `Tu compra de cartones en la sala ${code}.`}
          </OpenOutcome>
          <DialogActions>
            <Button look="quiet" onClick={onClose}>
              Cancelar
            </Button>
            <Button {...form.submitButton}>{form.isSending ? 'Uniéndose...' : 'Unirse'}</Button>
          </DialogActions>
        </Form>
      </Dialog>
      <LackOfFires of={lack} />
    </>
  )
}
