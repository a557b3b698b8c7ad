/*
 * Draws the row of actions in the room's header for the raffle's host and for administrators. It
 * creates the endings from the room itself and wires each to a button that shows as busy while its
 * ending runs. For prize raffles the host also gets buttons that work on the shared pile of
 * dialogs. Role, status and draw mode together decide what is rendered.
 */
import { Ban, CreditCard, Flag, Trophy, Users } from 'lucide-react'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import type { RoomPile } from './dialogs'
import { useEndings } from './useEndings'
import type { Room } from './useRaffleRoom'

/**
 * Leaves just the icon of the forced close on phones, where its label is visually hidden but still
 * read aloud.
 */
const ICON_ON_PHONES = 'min-h-11! max-sm:w-11 max-sm:px-0'

/**
 * What the host and administrators do with a raffle. The draw comes first; the cancellation comes
 * last, set apart.
 */
export function HostTools({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, isHost, total, sold, pendingRequests } = room
  const { draw, close, cancel } = useEndings(room)
  const isAdmin = useAuth().isAdmin()
  // Used to hide the cancellation once a raffle has ended. The host's participants and account
  // buttons don't look at it, so they stay on a finished or cancelled prize raffle.
  const isOver = raffle.status === 'finished' || raffle.status === 'cancelled'
  // Needs at least one number on the board. Otherwise the forced close would appear for an empty
  // raffle, since sold and total would both be 0.
  const isOnSale = raffle.status === 'active' && total > 0
  // Read from the pile and not kept here, so the button's pressed state stays right when the
  // requests are closed from elsewhere, such as their own close button. It also turns the click
  // into a toggle.
  const showsRequests = dialogs.isOpen('participants')
  // For a viewer who is neither host nor administrator every condition below is false and React
  // renders no child, so empty:hidden removes the row and the gap it would leave in the header.
  return (
    <div className="flex flex-wrap items-center gap-2 empty:hidden max-sm:basis-full">
      {isHost && isOnSale && raffle.drawMode === 'manual' && (
        <Button
          icon={<Trophy />}
          className="min-h-11! px-4! max-sm:flex-1"
          title={
            sold > 0
              ? 'Elegir ganador manualmente'
              : 'Para sortear necesitas al menos 1 número vendido'
          }
          disabled={sold === 0}
          isBusy={draw.isRunning}
          onClick={draw.start}
        >
          {draw.isRunning ? 'Eligiendo...' : 'Elegir Ganador'}
        </Button>
      )}
      {isAdmin && isOnSale && sold === total && (
        <Button
          look="quiet"
          size="small"
          icon={<Flag />}
          className={ICON_ON_PHONES}
          title="Forzar cierre (admin)"
          isBusy={close.isRunning}
          onClick={close.start}
        >
          <span className="max-sm:sr-only">
            {close.isRunning ? 'Cerrando...' : 'Forzar Cierre'}
          </span>
        </Button>
      )}
      {isHost && raffle.mode === 'prize' && (
        <>
          <IconButton
            label="Participantes"
            icon={<Users />}
            count={pendingRequests}
            aria-pressed={showsRequests}
            onClick={() =>
              showsRequests ? dialogs.close('participants') : dialogs.open('participants')
            }
          />
          <IconButton
            label="Datos de pago del anfitrión"
            icon={<CreditCard />}
            onClick={() => dialogs.openOver('account')}
          />
        </>
      )}
      {(isHost || isAdmin) && !isOver && (
        <Button
          look="plain"
          size="small"
          icon={<Ban />}
          className="ml-auto min-h-11! px-2! text-bad! sm:ml-4"
          title={
            raffle.mode === 'prize' ? 'Cancelar rifa' : 'Cancelar rifa y reembolsar compradores'
          }
          isBusy={cancel.isRunning}
          onClick={cancel.start}
        >
          <span className={raffle.drawMode === 'manual' ? '@max-3xl:sr-only' : undefined}>
            Cancelar Rifa
          </span>
        </Button>
      )}
    </div>
  )
}
