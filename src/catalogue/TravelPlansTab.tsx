/*
 * Lets a store that sells trips manage its travel plans: a list to pick from, a preview and a
 * form. The three share one editor, which is keyed by the chosen product, so selecting in the list
 * changes what the preview and the form show. The plans and the products are read separately and
 * meet in the choices offered to the form.
 */
import { useQuery } from '@tanstack/react-query'
import { Eraser, Plus, Save } from 'lucide-react'
import { sameId } from '@/core/wire'
import type { DashboardTabProps } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import { sellsTrips } from '@/store/storeTraits'
import { Button } from '@/ui/Button'
import { TabTitle } from '@/ui/TabTitle'
import { PlanForm } from './travel/PlanForm'
import { PlanList } from './travel/PlanList'
import { PlanPreview } from './travel/PlanPreview'
import { travelPlansQuery } from './travel/queries'
import { usePlanEditor } from './travel/usePlanEditor'

const NEW_SERVICE = { mode: 'create', product: { product_type: 'service' } } as const

/**
 * The check stands outside `TravelPlans` because hooks can't be called conditionally. For other
 * stores that component isn't mounted, so its queries don't start.
 */
export const TravelPlansTab = ({ dashboard }: DashboardTabProps) =>
  sellsTrips(dashboard.store) && <TravelPlans dashboard={dashboard} />

function TravelPlans({ dashboard: { store, access, dialogs } }: DashboardTabProps) {
  const plans = useQuery(travelPlansQuery(store.id))
  const products = useQuery(productQueries.full(store.id))
  const editor = usePlanEditor(store.id, plans.data ?? [])
  // Offers services that have no plan yet, plus the product being edited whatever its type. With
  // services 4 and 5 and a plan for 4, the choices are 5, or 4 and 5 while 4 is edited. Until the
  // plans are read, `every` gives undefined and no other service is offered, as it may already
  // have a plan.
  const choices = (products.data ?? []).filter(
    ({ id, product_type }) =>
      sameId(id, editor.productId) ||
      (product_type === 'service' &&
        plans.data?.every(({ product_id }) => !sameId(product_id, id))),
  )
  return (
    <div className="@container grid grid-cols-1 gap-5">
      <TabTitle
        title="Gestión de viajes"
        note="Administra borradores, portada, galería, redes, testimonios y publicación pública de tus viajes premium."
      >
        {access.canManageInventory && (
          <Button
            size="small"
            icon={<Plus />}
            onClick={() => dialogs.open('productEditor', NEW_SERVICE)}
          >
            Nuevo producto servicio
          </Button>
        )}
        <Button look="quiet" size="small" icon={<Save />} onClick={editor.saveDraft}>
          Guardar borrador
        </Button>
        <Button look="quiet" size="small" icon={<Eraser />} onClick={editor.clear}>
          Limpiar
        </Button>
      </TabTitle>
      <div className="grid grid-cols-1 items-start gap-5 @3xl:grid-cols-[17rem_minmax(0,1fr)]">
        <PlanList read={plans} selected={editor.productId} onSelect={editor.select} />
        <div className="grid grid-cols-1 gap-4">
          <PlanPreview
            editor={editor}
            productName={choices.find(({ id }) => sameId(id, editor.productId))?.name}
          />
          <PlanForm {...{ store, editor, choices }} haveChoicesFailed={products.isError} />
        </div>
      </div>
    </div>
  )
}
