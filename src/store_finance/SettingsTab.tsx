/*
 * Shows a store's settings, or a refusal text when the access record does not allow the tab. One
 * form state from useSettingsForm is handed to most of the cards, including ones that stand
 * outside the Form element, so edits made in either column meet in the same unsaved mark and the
 * same docked save button. The cards for the PIN, customer tiers and staff get just the store's id
 * and take no part in that form.
 */
import { Suspense } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { Form } from '@/core/writes/Form'
import type { DashboardTabProps } from '@/store/dashboard'
import type { Store } from '@/store/records'
import { Boundary, Broken } from '@/ui/Boundary'
import { Button } from '@/ui/Button'
import { Docked } from '@/ui/Dock'
import { EmptyState } from '@/ui/EmptyState'
import { TabTitle } from '@/ui/TabTitle'
import { CustomerTiersCard } from './customers/CustomerTiersCard'
import { PaymentMethodsSummaryCard } from './settings/PaymentMethodsSummaryCard'
import { StaffCard } from './settings/StaffCard'
import { StoreFigures } from './settings/StoreFigures'
import { StoreHeaderCard } from './settings/StoreHeaderCard'
import { StoreLocationCard } from './settings/StoreLocationCard'
import { StoreOperationsCard } from './settings/StoreOperationsCard'
import { StorePinCard } from './settings/StorePinCard'
import { useSettingsForm } from './settings/useSettingsForm'

/**
 * The Suspense around the panel has no fallback, so its place stays empty while the module loads.
 * The Boundary outside it keeps a failure there from taking the other cards along.
 */
const BexoAgentPanel = lazyPart(() =>
  import('./agent/BexoAgentPanel').then((m) => m.BexoAgentPanel),
)

/**
 * min-w-0 lets a column shrink below the width of its content, so a long text cannot push the grid
 * wider.
 */
const COLUMN = 'grid min-w-0 grid-cols-1 content-start gap-4'

export function SettingsTab({ dashboard: { store, access } }: DashboardTabProps) {
  // Decided before Settings is mounted, so its form hook does not run for someone without access.
  return access.canAccessSettingsTab ? (
    <Settings store={store} />
  ) : (
    <EmptyState title="No tienes permisos para administrar la configuración de esta tienda." />
  )
}

/**
 * On a wide container the second column spans three rows, beside the form, the payment card and
 * the staff card. The last row takes the spare height, so a tall second column leaves no gaps
 * between those three.
 */
function Settings({ store }: { store: Store }) {
  const form = useSettingsForm(store)
  return (
    <div className="@container grid grid-cols-1 gap-4">
      <TabTitle title="Configuración" />
      <StoreFigures store={store} />
      <StorePinCard storeId={store.id} />
      <div className="grid grid-cols-1 items-start gap-4 @3xl:grid-cols-2 @3xl:grid-rows-[auto_auto_1fr]">
        {/* The other column has forms of its own, so it stands beside this form and not in it. */}
        <Form form={form} label="Configuración de tienda" className={COLUMN}>
          <StoreHeaderCard store={store} form={form} />
          <StoreOperationsCard store={store} form={form} />
        </Form>
        <div className={`${COLUMN} @3xl:row-span-3`}>
          <StoreLocationCard store={store} form={form} />
          <CustomerTiersCard storeId={store.id} />
          <Boundary fallback={() => <Broken />}>
            <Suspense>
              <BexoAgentPanel store={store} form={form} />
            </Suspense>
          </Boundary>
        </div>
        <PaymentMethodsSummaryCard store={store} form={form} />
        <StaffCard storeId={store.id} />
      </div>
      <Docked at="end">
        <div className="flex items-center gap-4">
          {form.isUnsaved && (
            <span className="text-note text-coin max-sm:w-min max-sm:leading-tight max-sm:whitespace-normal">
              Cambios sin guardar
            </span>
          )}
          <Button {...form.submitButton}>
            {form.isSending ? 'Guardando…' : 'Guardar configuración de tienda'}
          </Button>
        </div>
      </Docked>
    </div>
  )
}
