/*
 * Shows a gift message as a dialog and claims the gift when its button is pressed. `useGiftClaim`
 * carries the request and reports back through the two callbacks given to it here. A claim that
 * succeeds, or that turns out to have been made before, ends in `onAnswered`; after another
 * failure a second button appears, which calls `onPutOff`. The dialog is open for as long as it is
 * rendered, so the caller has to take it away in response to either.
 */
import { Coins, Flame, Gift } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { lettersClock } from '@/core/dates/venezuela'
import { http } from '@/core/net/http'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { formatPrize } from '../inbox/messages'
import { isClaimedAlready, useGiftClaim } from '../inbox/useGiftClaim'
import { useInboxChanges } from '../inbox/useInbox'
import type { InboxMessage } from '../records'

/** The greeting with the gift. Its code loads only for users who have one. */
export function WelcomeGift({
  gift,
  onAnswered,
  onPutOff,
}: {
  gift: InboxMessage
  onAnswered: () => void
  onPutOff: () => void
}) {
  const inbox = useInboxChanges()
  // Never goes back to false: after one refusal the way out stays, also while a further try runs,
  // though it is disabled for that time.
  const [wasRefused, setWasRefused] = useState(false)
  const { id, title, content, metadata } = gift
  const accept = useGiftClaim(gift, {
    // The claim names the event from the message's metadata, not the id of the message itself.
    send: () => http.post('/api/welcome/accept', { event_id: metadata?.event_id }),
    // The amounts come from the server's answer. Those in the dialog come from the message.
    success: ({ coins_received, fires_received }) =>
      `🎉 ¡Felicidades! Has recibido ${formatPrize(coins_received)}🪙 y ${formatPrize(fires_received)}🔥`,
    failure: 'Error al reclamar el regalo',
    // The message is marked read and changed in the inbox first, and only then is the caller told,
    // who may unmount this dialog.
    onSuccess: () => {
      void inbox.markRead(id)
      // An inbox that is open below would otherwise offer the gift again.
      inbox.show(id, { metadata: { ...metadata, type: 'welcome_event_notification' } })
      onAnswered()
    },
    // A gift that was claimed before, say on another device, leaves nothing to retry, so it counts
    // as answered. Anything else keeps the dialog open for another try.
    onFailure: (error) => {
      if (isClaimedAlready(error)) onAnswered()
      else setWasRefused(true)
    },
  })

  return (
    <Dialog
      isOpen
      title={
        <span className="grid justify-items-center gap-4 pt-4 text-center">
          <span className="grid size-20 place-items-center rounded-full bg-accent/15 text-accent">
            <Gift aria-hidden className="size-10" />
          </span>
          {title || '¡Bienvenido a TarvoQOR!'}
        </span>
      }
    >
      <div className="grid gap-5 text-center">
        <p className="whitespace-pre-line text-soft">
          {lettersClock(content) || 'Disfruta de este regalo especial para comenzar tu aventura.'}
        </p>
        <div className="grid grid-cols-2 gap-3">
          <Reward
            icon={<Coins aria-hidden className="text-coin" />}
            amount={metadata?.coins_amount}
            label="Coins"
          />
          <Reward
            icon={<Flame aria-hidden className="text-fire" />}
            amount={metadata?.fires_amount}
            label="Fires"
          />
        </div>
      </div>
      <DialogActions>
        {wasRefused && (
          <Button look="quiet" disabled={accept.isRunning} onClick={onPutOff}>
            Cerrar
          </Button>
        )}
        <Button isBusy={accept.isRunning} onClick={accept.press}>
          {accept.isRunning ? 'Procesando...' : '🎁 Aceptar Regalo'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * `amount` is `unknown` because it comes straight from the message's metadata, which may be
 * absent; `formatPrize` gets it as it is.
 */
const Reward = ({ icon, amount, label }: { icon: ReactNode; amount: unknown; label: string }) => (
  <div className="grid justify-items-center gap-1 rounded-field bg-raised p-4 [&>svg]:size-7">
    {icon}
    <span className="text-title">{formatPrize(amount)}</span>
    <span className="text-note text-soft">{label}</span>
  </div>
)
