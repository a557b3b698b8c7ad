/*
 * Shows one welcome message, and plays its acceptance before telling the caller. The button in the
 * message only sets isAccepted; that starts the farewell of the message, shows the thanks and
 * starts a timer, and the timer calls the caller's onAccept 1.2 seconds later. The cross in the
 * header is a plain icon hidden from screen readers, so accepting is the one way forward that this
 * panel offers.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { Badge, Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { useTimeout } from '@/ui/useTimeout'
import { PanelTitle, PracticePanel } from './PracticePanel'

/**
 * Holds no state, so it can stay mounted and unchanged while the wrapper around it leaves.
 */
const Message = ({ onAccept }: { onAccept: () => void }) => (
  <>
    <div className="flex items-start gap-3">
      <span className="text-[2rem] leading-none">🎁</span>
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <strong>¡Tienes un regalo!</strong>
          <Badge tone="accent">Nuevo</Badge>
        </div>
        <p className="mt-1 text-soft">Bienvenido a TarvoQOR! Disfruta tu bono de bienvenida.</p>
      </div>
    </div>
    <div className="flex flex-wrap gap-2">
      <Badge tone="warning">🪙 500 Coins</Badge>
      <Badge tone="warning">🔥 100 Fires</Badge>
    </div>
    <Button onClick={onAccept}>Aceptar Bienvenida</Button>
  </>
)

/** Practises accepting the welcome gift. The real gift waits in the inbox. */
export function SimulatedInbox({ onAccept }: { onAccept: () => void }) {
  // Goes from false to true once and never back. The message is inert from then on, so a second
  // press can't reach the button during the wait. The thanks are laid over the message in the same
  // grid cell, which keeps the panel from growing when they appear.
  const [isAccepted, setIsAccepted] = useState(false)
  useTimeout(isAccepted ? 1200 : null, onAccept)
  return (
    <PracticePanel
      label="Mensajes"
      header={
        <>
          <PanelTitle>📬 Mensajes</PanelTitle>
          <X aria-hidden className="size-5 text-faint" />
        </>
      }
      notice={
        <Notice tone="warning" title="Esto es una práctica: no se acredita nada.">
          Tu regalo, si lo hay, está en el buzón.
        </Notice>
      }
    >
      <div className="grid *:col-start-1 *:row-start-1">
        <div
          inert={isAccepted}
          className={`grid gap-4 rounded-card border border-line bg-raised p-4 ${isAccepted ? 'tour-message-leaves' : ''}`}
        >
          <Message onAccept={() => setIsAccepted(true)} />
        </div>
        {isAccepted && (
          <div
            role="status"
            className="grid animate-appear content-center justify-items-center gap-1 text-center"
          >
            <span className="text-figure">🎉</span>
            <strong className="text-section">¡Regalo recibido!</strong>
            <span className="text-soft">500 Coins y 100 Fires han sido añadidos a tu cuenta.</span>
          </div>
        )}
      </div>
    </PracticePanel>
  )
}
