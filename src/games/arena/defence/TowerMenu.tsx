/*
 * Shows the selected tower with its level and offers to upgrade or sell it. It holds no state:
 * price and refund are worked out from the tower at each render, and the parent carries out each
 * choice through the callbacks.
 */
import { X } from 'lucide-react'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { TowerIcon } from './drawings'
import { refundOf, type Tower, towerUpgradePrice } from './entities'
import { DefenderTowerTypes } from './kinds'

/** What can be done with the selected tower. */
export function TowerMenu({
  tower,
  money,
  onUpgrade,
  onSell,
  onClose,
}: {
  tower: Tower
  money: number
  onUpgrade: () => void
  onSell: () => void
  onClose: () => void
}) {
  // The number of targets is shown just for towers of type slow.
  const { towerKey, level, type, maxTargets } = tower
  // Money equal to the price is enough: with a price of 80, the button is disabled at 79 and
  // enabled at 80. Selling has no such condition.
  const price = towerUpgradePrice(tower)
  // Serves as the heading and as the group's accessible name, so both change with the level.
  const title = `${DefenderTowerTypes[towerKey].name} - Nivel ${level}`
  return (
    <div
      role="group"
      aria-label={title}
      className="grid gap-2 rounded-card border border-accent/50 bg-panel p-3"
    >
      <div className="flex items-start gap-3">
        <TowerIcon kind={towerKey} className="size-13 shrink-0" />
        <div className="min-w-0 flex-1">
          <h2 className="text-section">{title}</h2>
          <p className="text-note text-soft">
            Mejorarla aumenta el daño y rango un 30%.
            {type === 'slow' && <span className="block">🎯 Objetivos: {maxTargets}</span>}
          </p>
        </div>
        <IconButton isPlain label="Cerrar" icon={<X />} className="-m-1" onClick={onClose} />
      </div>
      <div className="grid grid-cols-2 gap-2 *:px-2! *:whitespace-nowrap xl:grid-cols-1 sideways:*:text-note">
        <Button
          look={money < price ? 'quiet' : 'main'}
          disabled={money < price}
          onClick={onUpgrade}
        >
          Mejorar (💰 {price})
        </Button>
        <Button look="quiet" onClick={onSell}>
          Vender (💰 +{refundOf(tower)})
        </Button>
      </div>
    </div>
  )
}
