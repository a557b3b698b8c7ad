/*
 * Shows the finished expeditions with their sector, biome and finds, in the order received. It
 * only displays the records it is given, and neither reads nor writes anything.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import type { PlanetExplorationRecord } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { NoRows } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { biomeLook, capitalsOf, iconOf } from '../vocabulary'

/**
 * The keys count down from the length, so a record keeps its key when another is added in front:
 * three records have 3, 2, 1, and a fourth on top gets 4. Without a biome the card takes the
 * wasteland tint but says DESCONOCIDO. The finds are drawn only if `reward_data` is an array, and
 * anything else gives the line about no notable finds.
 */
export const HistoryDialog = ({
  records,
  ...control
}: DialogControl & { records: readonly PlanetExplorationRecord[] }) => (
  <Dialog {...control} title="RECAUDACIÓN DE EXPLORACIÓN">
    {records.length === 0 && <NoRows>No hay expediciones finalizadas aún.</NoRows>}
    <ul className="grid gap-2">
      {records.map(({ target_x, target_y, biome, reward_data }, place) => (
        <li
          // Numbered from the oldest, as new records come first. The sector can't be the key: it
          // may be explored several times.
          key={records.length - place}
          style={{ background: biomeLook(biome || 'wasteland').tint }}
          className="grid gap-1 rounded-card border border-line p-4"
        >
          <p className="flex justify-between gap-2 font-bold">
            SECTOR [{target_x}, {target_y}]
            <span className="text-note text-soft">
              {biome ? biome.toUpperCase() : 'DESCONOCIDO'}
            </span>
          </p>
          {Array.isArray(reward_data) ? (
            reward_data.map(({ key, amount, isSpecial }) => (
              <p key={key} className={cx(isSpecial && 'font-bold text-special')}>
                {iconOf(key)} +{amount} {capitalsOf(key)} {isSpecial && '★'}
              </p>
            ))
          ) : (
            <p className="text-soft">Sin hallazgos notables</p>
          )}
        </li>
      ))}
    </ul>
    <DialogActions>
      <Button look="quiet" onClick={control.onClose}>
        CERRAR
      </Button>
    </DialogActions>
  </Dialog>
)
