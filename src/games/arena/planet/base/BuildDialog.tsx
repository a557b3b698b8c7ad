/*
 * Offers the catalogue of buildings for one empty slot and sends the order for the one that is
 * picked. The tap starts the write directly, without a further question, and success closes the
 * dialog through the same `onClose` as the cancel button. While the write runs, the cards are
 * disabled, so a second building can't be ordered from here.
 */
import { formatAmount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { BuildingType, PlanetState } from '@/games/arena/planetRecords'
import { PlanetBuildCatalogue } from '@/games/arena/planetRules'
import { Button } from '@/ui/Button'
import { CardButton } from '@/ui/Card'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { BuildingPicture } from '../art/BuildingPicture'
import { buildOnSlot } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { isBuiltOn } from './slots'

export function BuildDialog({
  slot,
  balance,
  ...control
}: DialogControl & { slot: number; balance: PlanetState['walletBalance'] }) {
  // Type and slot travel together as one plan, so the check below looks at the same slot that was
  // sent.
  const build = usePlanetWrite<{ type: BuildingType; slot: number }>({
    name: 'build',
    send: (plan) => buildOnSlot(plan.type, plan.slot),
    // Looks at the slot in the newer state only. The earlier state and the building's type play no
    // part.
    hasHappened: (_, now, plan) => isBuiltOn(now, plan.slot),
    failure: 'Error al construir',
    onSuccess: control.onClose,
  })
  return (
    <Dialog
      {...control}
      title={`Construir en Slot ${slot}`}
      note={`💰 ${formatAmount(balance)} DC`}
    >
      <div className="grid grid-cols-2 gap-2">
        {PlanetBuildCatalogue.map(({ type, label, price }) => (
          <CardButton
            key={type}
            disabled={build.isRunning}
            onClick={() => void build.run({ type, slot })}
            className="grid justify-items-center gap-0.5 p-2! text-center! disabled:opacity-50"
          >
            <BuildingPicture type={type} className="-my-1 h-20 w-full" />
            <span className="text-note font-bold">{label}</span>
            <span className="text-note text-coin">{price} Monedas</span>
          </CardButton>
        ))}
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          CANCELAR
        </Button>
      </DialogActions>
    </Dialog>
  )
}
