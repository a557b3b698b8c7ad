/*
 * Shows a store's travel plans as buttons and reports which one was picked. It holds no selection
 * itself: the caller passes the selected product's id in and gets the next one back through
 * onSelect. Loading, failure and an empty list each have their own display in place of the
 * buttons.
 */
import { formatDateTime } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { TravelPlan } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { CardButton } from '@/ui/Card'
import { Loaded, NoRows, type Read } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { clockTimeOf } from './planDraft'

/**
 * A plan is known by its product here, not by its own id, which serves just as a key when the
 * product's is missing. A plan without a product reports ''.
 */
export function PlanList({
  read,
  selected,
  onSelect,
}: {
  read: Read<TravelPlan[]>
  /**
   * Compared through sameId rather than ===, as the ids handed to onSelect are made into text,
   * while a plan may hold its own in another type.
   */
  selected: string
  onSelect: (productId: string) => void
}) {
  // The departure goes through clockTimeOf before it is formatted, so it reads as Venezuela's time
  // on a device in any zone.
  return (
    <section className="grid grid-cols-1 gap-3">
      <div>
        <h3 className="text-section">Planes existentes</h3>
        <p className="text-note text-soft">
          Selecciona uno para editarlo o elige un producto servicio libre para crear uno nuevo.
        </p>
      </div>
      <Loaded
        read={read}
        failure="No se pudieron cargar los planes"
        skeleton={
          <p className="flex items-center gap-2 text-soft">
            <Spinner /> Cargando planes…
          </p>
        }
      >
        {(plans) =>
          plans.length === 0 ? (
            <NoRows>Aún no hay planes registrados.</NoRows>
          ) : (
            plans.map((plan) => (
              <CardButton
                key={plan.product_id ?? plan.id}
                aria-pressed={sameId(plan.product_id, selected)}
                className="grid justify-items-start gap-1 aria-pressed:border-accent aria-pressed:bg-accent/10"
                onClick={() => onSelect(String(plan.product_id ?? ''))}
              >
                <span className="font-semibold">{plan.product_name || 'Plan sin nombre'}</span>
                <span className="pb-1 text-note text-soft">
                  {plan.destination || 'Destino por definir'}
                  {plan.departure_at && ` • ${formatDateTime(clockTimeOf(plan.departure_at))}`}
                  <br />
                  Reservados: {toNumber(plan.booked_count)} / {toNumber(plan.total_capacity)}
                </span>
                <Badge tone={plan.is_public_visible ? 'good' : 'neutral'}>
                  {plan.is_public_visible ? 'Publicado' : 'Solo preview privada'}
                </Badge>
              </CardButton>
            ))
          )
        }
      </Loaded>
    </section>
  )
}
