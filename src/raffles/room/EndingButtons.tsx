/*
 * Shows the buttons that end a raffle, picked by the viewer's role and the raffle's state. The
 * caller passes in the endings, so the running state behind each button lives outside this
 * component. Each button starts its own ending and shows as busy while that one runs.
 */
import { Ban, Flag, Trophy } from 'lucide-react'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import type { Endings } from './useEndings'
import type { Room } from './useRaffleRoom'

/**
 * Goes with the max-sm:sr-only labels: on a narrow screen the button shrinks to its icon, while
 * screen readers still get the text.
 */
const ICON_ON_PHONES = 'min-h-11! max-sm:w-11 max-sm:px-0'

/** The ways in which the host or an administrator ends a raffle that is still open. */
export function EndingButtons({ room, endings }: { room: Room; endings: Endings }) {
  const { raffle, isHost, total, sold } = room
  const { draw, close, cancel } = endings
  const isAdmin = useAuth().isAdmin()
  // The check on total matters for the forced close below, which compares sold with total: with no
  // numbers at all, 0 === 0 would pass for sold out.
  const isOnSale = raffle.status === 'active' && total > 0
  // A manual draw with nothing sold is shown disabled, not hidden. The button keeps its pointer
  // events then, so hovering can still bring up the title that explains why.
  return (
    <>
      {isHost && isOnSale && raffle.drawMode === 'manual' && (
        <Button
          size="small"
          icon={<Trophy className="max-sm:hidden" />}
          className="min-h-11! disabled:pointer-events-auto! max-sm:px-3"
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
      {(isHost || isAdmin) && (
        <Button
          look="danger"
          size="small"
          icon={<Ban />}
          className={ICON_ON_PHONES}
          title="Cancelar rifa y reembolsar compradores"
          isBusy={cancel.isRunning}
          onClick={cancel.start}
        >
          <span className="max-sm:sr-only">Cancelar Rifa</span>
        </Button>
      )}
    </>
  )
}
