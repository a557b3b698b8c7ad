/*
 * Lists the public stores and narrows them as the visitor types. The query brings the list, and
 * the search runs over it in the browser, so a keystroke sends no request. The filter text lives
 * in the page, above the loading state, so the field can be used before the stores arrive and
 * keeps its text when they do.
 */
import { useQuery } from '@tanstack/react-query'
import { MapPin, Search, Store } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import type { PublicStoreSummary } from '@/store/publicStores'
import { Avatar } from '@/ui/Avatar'
import { buttonClass } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { Invitation, Loading, PublicPage } from './pages/PublicPage'
import { publicQueries } from './queries'

function StoreCard({ store }: { store: PublicStoreSummary }) {
  // `slug` has to come first, since the default for `name` reads it. The default applies only to
  // an undefined name; an empty one stays empty.
  const { slug, name = slug, city, description, logo_url } = store
  return (
    <Link
      to={paths.store(slug)}
      className="grid content-start gap-3 rounded-card border border-line bg-panel p-4 transition-colors hover:border-accent"
    >
      <div className="flex min-w-0 items-center gap-3">
        <Avatar
          isSquare
          name={name}
          src={mediaUrl(logo_url)}
          fallback={<Store />}
          className="size-14"
        />
        <div className="min-w-0">
          <h2 className="text-section wrap-anywhere">{name}</h2>
          {city && (
            <p className="flex items-center gap-1 text-note text-soft">
              <MapPin className="size-3.5" />
              {city}
            </p>
          )}
        </div>
      </div>
      <p className="line-clamp-3 text-soft wrap-anywhere">{description || 'Tienda en TarvoQOR'}</p>
    </Link>
  )
}

function Results({ stores, filter }: { stores: PublicStoreSummary[]; filter: string }) {
  // With an empty field this is an empty string, which every text includes, so the whole directory
  // is shown.
  const wanted = filter.trim().toLowerCase()
  // The phrase must lie whole within one field: "pizza caracas" misses a store named "Pizza Sol"
  // in Caracas, though either word alone finds it. Accents count too, so "merida" does not find
  // "Mérida". A missing field is treated as empty text.
  const found = stores.filter(({ name, description, city }) =>
    [name, description, city].some((text) => (text ?? '').toLowerCase().includes(wanted)),
  )
  // An empty directory ends here as well, with the same message as a search without matches.
  if (found.length === 0) return <NoRows>No se encontraron tiendas.</NoRows>
  return (
    <div className="grid grid-cols-1 gap-4 sm:grid-cols-2 lg:grid-cols-3">
      {found.map((store) => (
        <StoreCard key={store.id ?? store.slug} store={store} />
      ))}
    </div>
  )
}

export function StoresDirectoryPage() {
  const read = useQuery(publicQueries.stores)
  const [filter, setFilter] = useState('')
  return (
    <PublicPage
      title="Directorio de Tiendas — TarvoQOR Venezuela"
      intro="Explora las tiendas y los negocios verificados de la plataforma: productos, servicios, delivery y más."
      place="shops"
    >
      <div className="grid grid-cols-1 gap-4">
        <TextField
          label="Buscar tienda"
          isLabelHidden
          type="search"
          placeholder="Buscar tienda por nombre, ciudad o categoría..."
          start={<Search />}
          value={filter}
          onChange={setFilter}
        />
        <Loaded
          read={read}
          failure="No pudimos cargar las tiendas"
          skeleton={<Loading>Cargando tiendas...</Loading>}
        >
          {(stores) => <Results stores={stores} filter={filter} />}
        </Loaded>
      </div>
      <Invitation
        title="¿Tienes un negocio?"
        text="Llega a quienes ya compran en TarvoQOR en toda Venezuela, con inventario, delivery, pedidos y pagos en una sola plataforma."
      >
        <Link to="/landing" className={buttonClass()}>
          Conoce más sobre TarvoQOR
        </Link>
      </Invitation>
    </PublicPage>
  )
}
