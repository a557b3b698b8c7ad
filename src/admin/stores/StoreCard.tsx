/*
 * Renders a store as a list item with its state, level, commission, kind and currencies, so the
 * caller must place it inside a list. It changes nothing itself: the name's link leads to the
 * store's dashboard, and the button calls `onOpen`. Absent terms are shown as defaults, not as
 * gaps.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import type { Store } from '@/store/records'
import { takesOrders } from '@/store/storeTraits'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { CURRENCIES, storedCurrencies } from './storeValues'

/**
 * Holds just the kinds whose label differs from the plain code. Others are shown as stored:
 * `estetica` gives "Estética", `restaurante` stays "restaurante", and a store without a kind shows
 * "papeleria".
 */
const KINDS: Partial<Record<string, string>> = { estetica: 'Estética', minorista: 'Minorista' }

/** One store and its terms. */
export function StoreCard({ store, onOpen }: { store: Store; onOpen: () => void }) {
  const { name, slug, level, commission_percentage: commission, store_type: kind } = store
  // If this comes out empty, the card lists the whole of `CURRENCIES`, which agrees with the
  // settings form, where such a store has the same boxes ticked.
  const currencies = storedCurrencies(store)
  return (
    // Cards out of sight are laid out only when they come near, but the browser's search finds them.
    <li className="grid content-between gap-3 rounded-card border border-line bg-panel p-4 [contain-intrinsic-height:auto_13.5rem] [content-visibility:auto]">
      <div className="flex items-center gap-3">
        <Avatar name={name || 'T'} />
        <div className="min-w-0 wrap-anywhere">
          <h2 className="text-section">{name}</h2>
          <Link
            to={paths.dashboard(slug)}
            title="Abrir el panel de la tienda"
            className="-my-3 flex min-h-11 w-fit items-center text-note font-semibold text-accent"
          >
            @{slug}
          </Link>
        </div>
      </div>
      <ul className="text-note text-soft">
        {/* Says if a store is closed or hidden, as that may have happened by mistake. */}
        {!takesOrders(store) && (
          <li className="font-semibold text-bad">Inactiva: no recibe órdenes</li>
        )}
        {store.is_hidden && <li className="font-semibold text-ink">Oculta en el Market</li>}
        <li>Nivel: {level ?? 3}</li>
        <li>Comisión: {toNumber(commission)}%</li>
        <li>Tipo {KINDS[kind ?? ''] ?? kind ?? 'papeleria'}</li>
        <li>Monedas: {(currencies.length > 0 ? currencies : CURRENCIES).join(', ')}</li>
      </ul>
      <Button look="quiet" size="small" onClick={onOpen}>
        Configurar <span className="sr-only">{name}</span>
      </Button>
    </li>
  )
}
