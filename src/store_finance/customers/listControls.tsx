/*
 * The controls around the customer list: filters, paging and export. They keep no filter or page
 * themselves but work on the `Register` from `useRegister`, so a change in a control goes back
 * through that hook and alters what the list reads. The export takes the same filter values and
 * turns them into a query for the server, which builds the CSV.
 */
import { Download } from 'lucide-react'
import { baseOrigin } from '@/core/environment'
import { useExport } from '@/core/files/useExport'
import { isInApp } from '@/core/inApp'
import { apiPath, http } from '@/core/net/http'
import type { CustomerTier } from '@/store/people/customers'
import type { Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'
import { Button } from '@/ui/Button'
import { SearchField } from '@/ui/fields/SearchField'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { Pager } from '@/ui/lists/Pager'
import { PAGE_SIZES, type Register } from './useRegister'

/**
 * Ids become texts because option values are compared as texts; callers find the tier again with
 * `sameId`. While the tiers are unread the default gives an empty list, so the fields can be drawn
 * at once.
 */
export const tierOptions = (tiers: readonly CustomerTier[] = []) =>
  tiers.map(({ id, name }) => ({ value: String(id), label: name }))

const STATUSES = [
  { value: 'active', label: 'Activos' },
  { value: 'inactive', label: 'Inactivos' },
]
const SOURCES = [
  { value: 'user', label: 'Registro' },
  { value: 'seller', label: 'Vendedor' },
  { value: 'pos', label: 'POS' },
  { value: 'import', label: 'Importado' },
]

/**
 * `filter(name)` returns the props that tie a control to one entry of the register's filters. The
 * names must match the keys declared in `useRegister`, where `search`, `status`, `source` and
 * `tier_id` are listed.
 */
export const FilterBar = ({
  register: { filter },
  tiers,
}: {
  register: Register
  tiers?: CustomerTier[]
}) => (
  <div className="flex flex-wrap gap-2">
    <SearchField
      label="Buscar clientes"
      placeholder="Buscar nombre, teléfono, CI, email..."
      pauseMs={300}
      className="grow basis-72"
      {...filter('search')}
    />
    <FilterChoice label="Estado" options={STATUSES} {...filter('status')} />
    <FilterChoice label="Fuente" allLabel="Fuente" options={SOURCES} {...filter('source')} />
    <FilterChoice
      label="Nivel"
      allLabel="Nivel"
      options={tierOptions(tiers)}
      {...filter('tier_id')}
    />
  </div>
)

/**
 * With one page or none nothing is drawn, the choice of size included. 45 customers at 20 a page
 * make three pages, so the bar shows.
 */
export function PageBar({ register, label }: { register: Register; label?: string }) {
  const { page, pages, limit, setSize } = register
  if (pages <= 1) return null
  return (
    <Pager of={register} label={label}>
      <span className="text-note whitespace-nowrap text-soft">
        Página {page} / {pages}
      </span>
      <select
        aria-label="Clientes por página"
        value={limit}
        onChange={({ target }) => setSize(target.value)}
        className="order-first min-h-11 rounded-field border border-line bg-raised px-1.5 text-[1rem] font-semibold"
      >
        {PAGE_SIZES.map((size) => (
          <option key={size}>{size}</option>
        ))}
      </select>
    </Pager>
  )
}

/** Saves the list as a file. A browser opens it with the session's cookie, which applications don't have. */
export function ExportButton({
  store,
  filters: { search, source, tier_id },
}: {
  store: Store
  filters: Register['filters']
}) {
  // Drops filters that are not set, so that the server isn't asked for an empty value: a search
  // for 'ana' in tier 3 with no source gives `search=ana&tier_id=3`.
  const query = new URLSearchParams(
    Object.entries({ search, source, tier_id }).filter(([, value]) => value),
  )
  const path = `${apiPath`/api/store/${store.id}/customers/export`}?${query}`
  // Used inside the app, where the file is fetched through `http`. In a browser the button opens
  // the address in a new tab instead, so `isRunning` stays out of it there.
  const saving = useExport({
    write: () =>
      http.download(path, `clientes-${storeCsvPrefix(store)}.csv`, { __suppress403Toast: true }),
    failure: 'No se pudieron exportar los clientes',
  })
  return (
    <Button
      look="quiet"
      size="small"
      icon={<Download />}
      isBusy={saving.isRunning}
      onClick={isInApp() ? saving.run : () => window.open(baseOrigin + path, '_blank', 'noopener')}
    >
      Exportar
    </Button>
  )
}
