/*
 * Shows one building of the base with its level, its yield now and after an upgrade, and the
 * price, and sends the upgrade. The dialog is opened with a building record, but it looks that
 * building up again in the current planet state by id, so a refreshed state changes the level, the
 * yields and the price together. The same lookup serves the write, which compares levels between
 * two states to tell whether the upgrade took place. A completed upgrade closes the dialog through
 * the same callback as the quiet button.
 */
import { Check, Lock } from 'lucide-react'
import { formatAmount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import type { PlanetBuilding, PlanetState } from '@/games/arena/planetRecords'
import { upgradePrice } from '@/games/arena/planetRules'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { BuildingPicture } from '../art/BuildingPicture'
import { upgradeBuilding } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { attributeOf, buildingName, descriptionOf, yieldOf } from './production'

/**
 * The order matters: the index of an entry is compared with the radar's level, so the entry at
 * index 0 belongs to level 1.
 */
const RADAR_FINDS = [
  'Lvl 1: Monedas y Chatarra (Scrap)',
  'Lvl 2: Microchips y Celdas de Energía',
  'Lvl 3: Blueprints y Núcleos Cuánticos',
]

/**
 * Gives undefined both for a state without a building list and for an id that is not in it.
 */
const buildingIn = ({ buildings }: PlanetState, id: WireId) =>
  buildings?.find((one) => sameId(one.id, id))
/**
 * A building that is not found counts as level 0, so two states can be compared without a check
 * for absence.
 */
const levelIn = (state: PlanetState, id: WireId) => buildingIn(state, id)?.level ?? 0

export function UpgradeDialog({
  building: opened,
  state,
  ...control
}: DialogControl & { building: PlanetBuilding; state: PlanetState }) {
  // The record passed at opening can be older than the state, so it serves only as a fallback when
  // the id is no longer found.
  const building = buildingIn(state, opened.id) ?? opened
  const { type, level } = building
  const upgrade = usePlanetWrite<{ id: WireId }>({
    name: 'upgrade',
    send: ({ id }) => upgradeBuilding(id),
    // From level 2 to level 3 counts as done; an unchanged level does not.
    hasHappened: (before, now, { id }) => levelIn(now, id) > levelIn(before, id),
    // The price follows the level in the state that is passed in, not the one on screen.
    priceIn: (now, { id }) => upgradePrice(buildingIn(now, id) ?? building),
    failure: 'Error al mejorar',
    onSuccess: control.onClose,
  })
  // Index 0 is the present level and index 1 the next. A radar at level 2 gives "+2% / x1.5" and
  // "+4% / x2.0".
  const yields = [level, level + 1].map((one) => yieldOf(type, one, state.buildings ?? []))
  return (
    <Dialog {...control} title={buildingName(type)}>
      <div className="grid gap-4">
        <div className="flex items-center gap-4">
          <BuildingPicture type={type} standIn="concept" className="-my-3 h-28 w-32 shrink-0" />
          <div className="grid justify-items-start gap-2">
            <Badge tone="accent">Nivel {level}</Badge>
            <p className="text-soft">{descriptionOf(type)}</p>
          </div>
        </div>
        {type === 'radar' && (
          <div className="grid gap-1">
            <h3 className="font-semibold">Hallazgos Desbloqueados:</h3>
            <ul className="grid gap-1">
              {RADAR_FINDS.map((find, place) => {
                // At level 2, the indexes 0 and 1 are unlocked and index 2 stays locked.
                const isUnlocked = level > place
                const Mark = isUnlocked ? Check : Lock
                return (
                  <li
                    key={find}
                    className={cx('flex items-center gap-2', !isUnlocked && 'text-faint')}
                  >
                    <Mark
                      aria-label={isUnlocked ? 'Desbloqueado' : 'Bloqueado'}
                      className={cx('size-4 shrink-0', isUnlocked && 'text-good')}
                    />
                    {find}
                  </li>
                )
              })}
            </ul>
          </div>
        )}
        <table className="w-full text-left [&_td]:py-2 [&_th]:text-note [&_th]:font-medium [&_th]:text-soft">
          <thead>
            <tr className="border-b border-line">
              <th>Atributo</th>
              <th>Actual</th>
              <th>Siguiente</th>
            </tr>
          </thead>
          <tbody>
            <tr>
              <td>{attributeOf(type)}</td>
              <td className="font-semibold">{yields[0]}</td>
              <td className="font-semibold text-good">{yields[1]}</td>
            </tr>
          </tbody>
        </table>
        {type === 'radar' && (
          <p className="text-soft">
            Tiempo de escaneo: {10 * level}s ➔ {10 * (level + 1)}s
          </p>
        )}
        <dl className="grid grid-cols-[1fr_auto] gap-1 rounded-field bg-raised p-3">
          <dt>Costo de Mejora:</dt>
          <dd className="text-right font-bold">💰 {upgradePrice(building)} Monedas</dd>
          <dt className="text-soft">Balance Disponible:</dt>
          <dd className="text-right">💰 {formatAmount(state.walletBalance)} DC</dd>
        </dl>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          CERRAR
        </Button>
        <Button isBusy={upgrade.isRunning} onClick={() => void upgrade.run({ id: building.id })}>
          MEJORAR INSTALACIÓN
        </Button>
      </DialogActions>
    </Dialog>
  )
}
