/*
 * Puts the raffle's board on screen together with the bar that acts on the chosen numbers. Clicks
 * on the grid go to the room's shared selection, and both grid and bar read from that same object,
 * so they can't disagree about what is chosen. The grid also carries a button that exports the
 * board as a picture.
 */
import { Download } from 'lucide-react'
import { useExport } from '@/core/files/useExport'
import { loadCode } from '@/core/screens/loadCode'
import { Button } from '@/ui/Button'
import { Photo } from '@/ui/Photo'
import { RaffleNumberGrid } from '../board/RaffleNumberGrid'
import { prizeImageOf } from '../cards/pictures'
import { RAFFLE_MODE_NAMES } from '../constants'
import { SelectionBar } from './SelectionBar'
import { useRoomSelection } from './SelectionScope'
import { countsLine, drawModeLabel, roomLinkOf } from './texts'
import type { Room } from './useRaffleRoom'

/**
 * The import sits inside a function, so the drawing module is requested when an export is started
 * and not when the tab opens.
 */
const loadBoardPicture = () => loadCode(() => import('./boardPicture'))

export function NumbersTab({ room }: { room: Room }) {
  const { raffle, userNumbers } = room
  // Comes from the scope around the room and isn't local state: the purchase dialog uses the same
  // selection to give numbers back.
  const selection = useRoomSelection()
  // The grid is locked while a reservation is under way, so the selection can't change through it
  // in the meantime, and whenever the raffle isn't active.
  return (
    <section className="grid grid-cols-1 gap-2">
      <BoardHead {...room} />
      <RaffleNumberGrid
        states={room}
        userNumbers={userNumbers}
        selectedNumbers={selection.selectedNumbers}
        onNumberClick={selection.toggle}
        disabled={raffle.status !== 'active' || selection.isReserving}
        tool={<PictureButton room={room} />}
      />
      <p className="flex flex-wrap justify-between gap-x-4 text-note wrap-anywhere text-faint">
        <span>{countsLine(room)}</span>
        <span>{roomLinkOf(raffle.code)}</span>
      </p>
      <SelectionBar raffle={raffle} selection={selection} />
    </section>
  )
}

/** The raffle above its board, on desktops only: a phone shows it in the header. */
function BoardHead({ raffle }: Room) {
  // Is false for raffles without a prize, which also skips the photo below. On phones this head is
  // visually hidden rather than removed, so the section keeps its heading for screen readers.
  const thumbnail = raffle.mode === 'prize' && prizeImageOf(raffle)
  return (
    <div className="flex items-center gap-3 max-sm:sr-only">
      <div className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-3 text-note text-soft">
        <h2 className="text-section text-ink">Tablero de números</h2>
        <p>Vista actual con números vendidos, reservados y disponibles.</p>
        <p className="flex basis-full flex-wrap gap-x-3">
          <b className="wrap-anywhere text-ink">{raffle.name}</b>
          <span>Código: {raffle.code}</span>
          <span>Modo: {RAFFLE_MODE_NAMES[raffle.mode]}</span>
          <span>Modo de victoria: {drawModeLabel(raffle)}</span>
        </p>
      </div>
      {thumbnail && <Photo sources={[thumbnail]} className="size-10 shrink-0 rounded-field" />}
    </div>
  )
}

function PictureButton({ room }: { room: Room }) {
  // Loading the module is part of the write step, so the button is already busy while the code is
  // fetched, and a failure to fetch it belongs to the same export as a failure to draw.
  const picture = useExport({
    write: async () => (await loadBoardPicture()).saveBoardPicture(room),
    success: 'Tablero generado. Revisa tus descargas o galería.',
    failure: 'No se pudo generar la imagen del tablero. Intenta de nuevo.',
  })
  return (
    <Button
      look="quiet"
      size="small"
      icon={<Download />}
      className="shrink-0 max-sm:min-h-11! max-sm:w-11 max-sm:px-0"
      isBusy={picture.isRunning}
      onClick={picture.run}
    >
      <span className="max-sm:sr-only">
        {picture.isRunning ? 'Generando imagen...' : 'Descargar tablero JPG'}
      </span>
    </Button>
  )
}
