/*
 * Lets the user buy or change cards in a waiting room and then declare readiness, or start the
 * game as its host. What the server last told is mixed with what the user has just done:
 * `useChoice` shows the local value until newer data replaces it. A purchase updates the number of
 * cards here at once and, for a guest, can declare readiness over the socket too. The host gets
 * `HostActions` in place of the ready button.
 */
import { useState } from 'react'
import { useSocket } from '@/core/net/socket'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { LackOfFires, useLackOfFires } from '@/games/rooms/LackOfFires'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { NumberField } from '@/ui/fields/NumberField'
import { toast } from '@/ui/overlays/toast'
import type { BingoRoom } from '../bingoRecords'
import { HostActions } from './HostActions'
import { cardsHeld, memberOf } from './queries'
import { priceIn } from './texts'
import { useIntents } from './useBingoRoom'
import { useCardPurchase } from './writes'

/** The user's choice replaces the room's value until `renewedBy` changes. */
function useChoice<Value>(told: Value, renewedBy: unknown = told) {
  // `since` records the `renewedBy` that was current when the choice was made. If the room tells 2
  // and the user's purchase sets 5, 5 is shown until `renewedBy` changes, and then the told value
  // counts again.
  const [choice, setChoice] = useState<{ value: Value; since: unknown }>()
  // Setting state during rendering makes React render again at once, before the old choice reaches
  // the screen. The condition is needed to prevent a loop: once the choice is cleared, it no
  // longer holds.
  if (choice && choice.since !== renewedBy) setChoice(undefined)
  // The setter keeps the `renewedBy` of the render that created it, so a choice made through an
  // outdated setter is dropped on the next render.
  return [
    choice ? choice.value : told,
    (value: Value) => setChoice({ value, since: renewedBy }),
  ] as const
}

/** The user's cards in a waiting room, and the buttons for them. */
export function MySeat({ room, readAt }: { room: BingoRoom; readAt: number }) {
  const userId = useAuth().user?.id
  const { socket } = useSocket()
  const send = useIntents(room.code)
  const isHost = sameId(room.host_id, userId)
  // Renewed by `readAt` and not by the value, so any new read of the room replaces the local
  // number, even one that tells the same number as before.
  const [purchased, setPurchased] = useChoice(cardsHeld(room, userId), readAt)
  // Renewed when the number of purchased cards changes, so a plain new read doesn't reset a count
  // the user is still choosing. With no cards it starts at 1, which differs from 0 and therefore
  // shows the buy button.
  const [count, setCount] = useChoice(purchased || 1)
  const [isReady, setIsReady] = useChoice(memberOf(room, userId)?.is_ready ?? false, readAt)

  // Shows the user as ready without waiting for an answer; the next read of the room has the last
  // word.
  const declareReady = () => {
    send('player_ready')
    setIsReady(true)
  }
  const purchase = useCardPurchase('update-cards', {
    failure: 'Error al actualizar cartones',
    // The toast comes before the check of the code because the purchase did succeed, even if it
    // was for another room than the one now shown. Only a purchase for this room may change the
    // state below.
    onBought({ code, cards_count, auto_ready }) {
      const text = `✅ ${cards_count} cartones comprados${auto_ready ? ' y marcado como listo' : ''}`
      toast.success(text, { icon: '🎟️', duration: 3000 })
      if (code !== room.code) return
      setPurchased(cards_count)
      if (auto_ready) declareReady()
    },
  })
  const lack = useLackOfFires()
  // Checks just the difference, because the cards already held are paid: going from 2 to 5 cards
  // at 50 each asks for 150. The request itself carries the new total of 5, not the 3 extra. The
  // host never asks for `auto_ready`, since `HostActions` doesn't require the host to be ready.
  const buy = () => {
    if (lack.stops(room.currency_type, (count - purchased) * toNumber(room.card_cost))) return
    void purchase.run({ code: room.code, cards_count: count, auto_ready: !isHost })
  }
  // A guest who is ready with cards loses that state on changing the count and must confirm again.
  // Further steps find `isReady` false, so the warning isn't repeated for each one.
  const choose = (next: number) => {
    if (isReady && purchased > 0 && !isHost) {
      setIsReady(false)
      toast('⚠️ Debes confirmar nuevamente después de cambiar cartones', { duration: 3000 })
    }
    setCount(next)
  }

  // Guests see the actions once they have a card, while the host sees them from the start, because
  // `HostActions` also explains what is still lacking and may offer to close the room.
  return (
    <Card className="grid gap-4">
      <Section
        title="Mis Cartones"
        action={purchased > 0 && <Badge tone="special">{purchased} cartón(es) comprados</Badge>}
      >
        <div className="flex items-center justify-between gap-3">
          <NumberField
            label="Cartones"
            isLabelHidden
            min={1}
            max={room.max_cards_per_player ?? 1}
            value={count}
            onChange={choose}
            className="max-w-44"
          />
          <p className="grid text-right text-note text-soft">
            Costo total:{' '}
            <b className="text-section text-ink">
              {priceIn(room, count * toNumber(room.card_cost))}
            </b>
          </p>
        </div>
        <OpenOutcome of={purchase}>
          {({ code }) => `Tu compra de cartones en la sala ${code}.`}
        </OpenOutcome>
        <LackOfFires of={lack} />
        {count !== purchased && (
          <Button
            isWide
            isBusy={purchase.isRunning}
            disabled={Boolean(purchase.open)}
            onClick={buy}
          >
            {purchased > 0 ? 'Actualizar Cartones' : 'Comprar Cartones'}
          </Button>
        )}
      </Section>
      {(isHost || purchased > 0) && (
        <Section title="Acciones" className="border-t border-line pt-3">
          {isHost ? (
            <HostActions {...{ room, readAt }} />
          ) : isReady ? (
            <p role="status" className="tint rounded-full py-3 text-center font-bold text-good">
              ¡Estás listo!
            </p>
          ) : (
            <Button isWide disabled={!socket} onClick={declareReady}>
              Marcar como Listo
            </Button>
          )}
        </Section>
      )}
    </Card>
  )
}
