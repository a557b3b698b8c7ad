/*
 * Shows the held items as a grid of cards and hands the chosen action back to the caller. Nothing
 * is written here: a button passes its whole item to one of the callbacks, and what follows is up
 * to the caller. The cards are derived from the planet's state at every render, so a new state
 * changes them without a local copy to keep in step.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import type { PlanetState } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { NoRows } from '@/ui/lists/Loaded'
import { SceneDialog } from '../art/SceneDialog'
import { AssetPicture } from '../AssetPicture'
import { type HeldItem, heldItems } from '../forge/forgeability'
import { capitalsOf, iconOf } from '../vocabulary'

/** The planet's items, and what can be done with each. */
export function InventoryDialog({
  state,
  onPlace,
  onSell,
  onSend,
  ...control
}: DialogControl & {
  state: PlanetState
  /**
   * Reached only from an item whose `item_type` is 'building'. The other two callbacks are offered
   * on every card.
   */
  onPlace: (kit: HeldItem) => void
  onSell: (item: HeldItem) => void
  onSend: (item: HeldItem) => void
}) {
  // Each `item_key` serves as the React key of its card, so it has to be unique within this list.
  const items = heldItems(state.inventory)
  return (
    <SceneDialog {...control} building="storage" light="#4a3714" title="ALMACÉN DE ACTIVOS">
      {items.length === 0 && <NoRows>No tienes activos en tu inventario aún.</NoRows>}
      <ul className="grid grid-cols-2 gap-3 sm:grid-cols-3 lg:grid-cols-4">
        {items.map((item) => (
          <li
            key={item.item_key}
            aria-label={capitalsOf(item.item_key)}
            className="grid content-between justify-items-center gap-2 rounded-card border border-line bg-panel/90 p-3 text-center"
          >
            <AssetPicture itemKey={item.item_key} className="size-16" />
            <span className="text-note font-bold">
              {iconOf(item.item_key)} {capitalsOf(item.item_key)}
            </span>
            <span className="text-section">x{item.quantity}</span>
            <span className="grid w-full grid-cols-2 gap-2">
              {item.item_type === 'building' && (
                <Button size="small" className="col-span-2" onClick={() => onPlace(item)}>
                  CONSTRUIR
                </Button>
              )}
              <Button look="quiet" size="small" className="px-1!" onClick={() => onSell(item)}>
                VEND
              </Button>
              <Button look="quiet" size="small" className="px-1!" onClick={() => onSend(item)}>
                ENV
              </Button>
            </span>
          </li>
        ))}
      </ul>
    </SceneDialog>
  )
}
