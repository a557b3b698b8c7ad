/*
 * Lays out the inventory tab: actions at the top, then purchases and production, then the stock
 * table. Its buttons and sections open dialogs through three piles: the dashboard's own for
 * categories and products, `purchasing` for suppliers and invoices, and `dialogs` for the full
 * inventory, recipes and crafting. Only the last is drawn here, and its contents are loaded apart
 * from the tab. A recipe can hand its saved version straight to crafting, which takes its place in
 * the pile.
 */
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { DashboardTabProps } from '@/store/dashboard'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { TabTitle } from '@/ui/TabTitle'
import type { InventoryDialogs } from './inventory/dialogs'
import { InventoryStockTable } from './inventory/InventoryStockTable'
import { ProductionSection } from './production/ProductionSection'
import { Purchasing, type PurchasingDialogs } from './purchases/Purchasing'

/**
 * Created once at module level, as are the two below. Inside the component each render would make
 * a new component type, and React would mount the dialog afresh and lose its state.
 */
const InventoryModal = lazyPart(() =>
  import('./inventory/InventoryModal').then((m) => m.InventoryModal),
)
const ProductionRecipeModal = lazyPart(() =>
  import('./production/ProductionRecipeModal').then((m) => m.ProductionRecipeModal),
)
const ProductionCraftingModal = lazyPart(() =>
  import('./production/ProductionCraftingModal').then((m) => m.ProductionCraftingModal),
)

export function InventoryTab({ dashboard }: DashboardTabProps) {
  const { store, access } = dashboard
  // Shared by the production section and the stock table, so either can open the dialogs that are
  // drawn at the end of this component.
  const dialogs = useDialogPile<InventoryDialogs>()
  // Kept apart because `Purchasing` gets this pile together with its own dialog types; the buttons
  // above only open entries in it.
  const purchasing = useDialogPile<PurchasingDialogs>()
  // Spread into each button of the title, so that people with read access see the actions but
  // can't use them. `as const` keeps `small` a literal, which a plain object would widen to any
  // string.
  const managing = { size: 'small', disabled: !access.canManageInventory } as const

  return (
    <div className="grid grid-cols-1 gap-5">
      <TabTitle
        title="Inventario"
        note={
          <span className="max-sm:hidden">
            Gestiona proveedores y facturas de compra para mantener actualizado tu stock.
          </span>
        }
      >
        <Button
          {...managing}
          look="quiet"
          onClick={() => dashboard.dialogs.open('categoryManager')}
        >
          Categorías
        </Button>
        <Button {...managing} look="quiet" onClick={() => purchasing.open('suppliers')}>
          Proveedores
        </Button>
        <Button {...managing} look="quiet" onClick={() => purchasing.open('newPurchase', {})}>
          Nueva factura de compra
        </Button>
        <Button
          {...managing}
          onClick={() => dashboard.dialogs.open('productEditor', { mode: 'create' })}
        >
          + Nuevo producto
        </Button>
      </TabTitle>
      {!access.canManageInventory && (
        <Notice>
          Tienes acceso de lectura al inventario, pero no permisos para gestionar compras,
          proveedores, categorías o producción.
        </Notice>
      )}
      {/* Only the first rows of each list show, as most people come for the stock below. */}
      <div className="contents sm:[--short-list:14.5rem]">
        <Purchasing dashboard={dashboard} dialogs={purchasing} />
        <ProductionSection {...{ dashboard, dialogs }} />
      </div>
      <InventoryStockTable {...{ dashboard, dialogs }} />

      <PiledDialog of={dialogs} name="fullInventory">
        {(control) => <InventoryModal {...control} dashboard={dashboard} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="recipe">
        {(control, recipe) => (
          <ProductionRecipeModal
            {...control}
            storeId={store.id}
            recipe={recipe}
            onRequestCraft={(saved) => dialogs.replace('recipe', 'crafting', saved)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="crafting">
        {(control, recipe) => <ProductionCraftingModal {...control} {...{ store, recipe }} />}
      </PiledDialog>
    </div>
  )
}
