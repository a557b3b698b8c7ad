/*
 * Lists the published offers and lets each be switched on or off in place. The list and the check
 * after a switch use the same query, so both speak of the same data. A switch sends the wanted
 * state, and its label changes when the refreshed list hands down the new offer. The refresh also
 * covers the offers under the OFFERS key.
 */
import { useQuery } from '@tanstack/react-query'
import { formatCount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'
import { LoadedList } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { mavoOffersQuery } from './queries'
import { StateDot } from './StateDot'

/**
 * The button for one offer. An offer without is_active counts as inactive, so its first click asks
 * to activate it.
 */
function OfferSwitch({ offer: { id, title, is_active = false } }: { offer: OgtOffer }) {
  // The action's input is the wanted state, not a bare "toggle", so sending the same request twice
  // leaves the same result.
  const toggle = useAction<boolean>({
    // The same for all offers: while one is being switched, the others wait.
    on: 'mavo-offers:switch',
    does: String(id),
    send: (next) => http.patch(apiPath`/api/gran-tarvo-offers/${id}`, { is_active: next }),
    refreshes: [mavoOffersQuery.queryKey, OFFERS],
    // Looks in a fresh list for this offer in the wanted state. Boolean makes a missing or null
    // is_active equal to false: after switching off, a row without the field counts as done. An
    // offer that is no longer in the list counts as not done, for either state.
    find: async (next) =>
      (await readNow(mavoOffersQuery)).some(
        (offer) => sameId(offer.id, id) && Boolean(offer.is_active) === next,
      ),
    // The switch itself shows the success.
    success: '',
    failure: 'Error al actualizar oferta',
  })
  return (
    <ActionButton
      of={toggle}
      input={!is_active}
      whom={`«${title}»`}
      look="quiet"
      size="small"
      icon={<StateDot isActive={is_active} />}
    >
      {is_active ? 'Activa' : 'Inactiva'}
      <span className="sr-only">: {is_active ? 'desactivar' : 'activar'}</span>
    </ActionButton>
  )
}

export function PublishedOffers() {
  const offers = useQuery(mavoOffersQuery)
  return (
    <TitledCard
      title="Ofertas publicadas"
      beside={offers.isPending && <span className="text-note text-soft">Cargando…</span>}
    >
      <LoadedList
        label="Ofertas publicadas"
        read={offers}
        failure="No se pudieron cargar las ofertas."
        empty="Aún no hay ofertas mavo."
      >
        {(offer) => (
          <li key={offer.id} className="flex items-center justify-between gap-3 p-4">
            <div className="min-w-0">
              <h4 className="font-semibold wrap-anywhere">{offer.title}</h4>
              <p className="font-mono text-note wrap-anywhere text-faint">{offer.id}</p>
              <p className="text-note text-soft">
                Prioridad: {formatCount(toNumber(offer.priority))}
              </p>
            </div>
            <OfferSwitch offer={offer} />
          </li>
        )}
      </LoadedList>
    </TitledCard>
  )
}
