/*
 * Holds the dialogs of a raffle's public page: the prize, the participants and a prompt to sign
 * in. The pile comes from the page, so the page opens them and this part only draws what is open.
 * The prompt gets the raffle's path and passes it to both registering and signing in as the place
 * to go next.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { type DialogControl, type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import { Button, buttonClass } from '@/ui/Button'
import { Dialog } from '@/ui/overlays/Dialog'
import { PrizeDialog } from '../cards/PrizeDialog'
import { RaffleParticipantsModal } from '../participants/RaffleParticipantsModal'
import type { PublicRaffleView } from '../records'

/**
 * The names must match those of the PiledDialog elements below. Each is void because nothing is
 * handed over on opening: the dialogs read the page's one raffle.
 */
export interface PublicOpenings {
  prize: void
  participants: void
  signIn: void
}

export function PublicDialogs({
  raffle,
  dialogs,
}: Pick<PublicRaffleView, 'raffle'> & { dialogs: DialogPile<PublicOpenings> }) {
  // isHost is false for everybody here, even for the raffle's own host, so a prize raffle also
  // lists its approved participants.
  return (
    <>
      <PiledDialog of={dialogs} name="prize">
        {(control) => <PrizeDialog {...control} raffle={raffle} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="participants">
        {(control) => (
          <RaffleParticipantsModal
            {...control}
            raffleCode={raffle.code}
            raffleMode={raffle.mode}
            isHost={false}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="signIn">
        {(control) => <SignInPrompt {...control} next={paths.raffle(raffle.code)} />}
      </PiledDialog>
    </>
  )
}

/**
 * Doesn't ask for the session itself: the page opens it only when there is no user.
 */
const SignInPrompt = ({ next, ...control }: DialogControl & { next: string }) => (
  <Dialog {...control} title="¿Quieres participar en esta rifa?">
    <div className="grid gap-3">
      <p className="mb-2 text-soft">
        Para comprar números necesitas una cuenta en TARVOQOR. Crea tu cuenta en segundos o inicia
        sesión si ya tienes una.
      </p>
      <Link to={paths.register(next)} className={buttonClass()}>
        Crear cuenta y participar
      </Link>
      <Link to={paths.login(next)} className={buttonClass({ look: 'quiet' })}>
        Ya tengo cuenta / Iniciar sesión
      </Link>
      <Button look="plain" onClick={control.onClose}>
        Ahora no
      </Button>
    </div>
  </Dialog>
)
