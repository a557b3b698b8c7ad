/*
 * Asks for confirmation and then founds or moves the base. `isMove` selects the call, its name and
 * the texts, while the order and the check of its effect are the same for both. Cancelling calls
 * `onClose` and success calls `onDone`, so the caller has to handle both.
 */
import type { PlanetMapCell, PlanetState, Sector } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { moveSettlement, settlePlanet } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { biomeLook } from '../vocabulary'
import { difficultyMarks } from './SectorTip'

/**
 * Both coordinates must match, as sectors in one row or column share one of them.
 */
const standsAt = ({ planet }: PlanetState, { x, y }: Sector) =>
  planet.settlement_x === x && planet.settlement_y === y

/** Asks before the base is founded in this sector or moved there. */
export function ConfirmSector({
  cell,
  isOpen,
  isMove,
  onClose,
  onDone,
}: {
  cell: PlanetMapCell
  isOpen: boolean
  isMove: boolean
  onClose: () => void
  onDone: () => void
}) {
  const settle = usePlanetWrite<Sector>({
    name: isMove ? 'move' : 'settle',
    send: isMove ? moveSettlement : settlePlanet,
    // The state before isn't needed: the base standing in the ordered sector is proof enough. The
    // sector comes from the order, so a `cell` that changes meanwhile doesn't affect the check.
    hasHappened: (_, now, sector) => standsAt(now, sector),
    failure: isMove ? 'Error al mover asentamiento' : 'Error al establecer asentamiento',
    onSuccess: onDone,
  })
  const { label, bonus } = biomeLook(cell.biome)
  return (
    <Dialog isOpen={isOpen} title="FUNDAR ASENTAMIENTO" onClose={onClose}>
      <div className="grid gap-1">
        <p className="text-section">{label}</p>
        <p>
          Sector [{cell.x}, {cell.y}]
        </p>
        <p>Dificultad: {difficultyMarks(cell.difficulty)}</p>
        <p className="text-coin">Bonificación: {bonus}</p>
        <p className="mt-2 text-soft">⚠ Esta decisión es permanente. Tu base se construirá aquí.</p>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          CANCELAR
        </Button>
        <Button isBusy={settle.isRunning} onClick={() => void settle.run({ x: cell.x, y: cell.y })}>
          {isMove ? 'REUBICAR BASE' : 'FUNDAR BASE'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
