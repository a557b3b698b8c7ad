/*
 * Shows the neighbours' listings, narrowed by a type tab and a place, and opens the chosen one in
 * a dialog. The type goes into the query, while the place filters the rows already read, so
 * choosing a place sends no new query for listings. An empty result has two forms: one for a place
 * that no row matches, and one for a list that was empty from the start. The product held by the
 * dialog control decides whether the dialog is mounted.
 */
import { useQuery } from '@tanstack/react-query'
import { MapPin, Package, Wrench, X } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { LocationSearchInput } from '@/core/places/LocationSearchInput'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { searchIn } from '@/core/search'
import { useProductDialog } from '@/storefront/useProductDialog'
import { Button, buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { type Tab, Tabs } from '@/ui/Tabs'
import { ListingCard } from './garage/ListingCard'
import { productOf } from './garage/listings'
import { garageQueries } from './garage/queries'
import type { CommunityLobbyListing, LobbyTypeFilter } from './garageRecords'

/**
 * The dynamic import splits the dialog's code from this page's, and `then` picks the named export
 * to render.
 */
const ListingModal = lazyPart(() => import('./garage/ListingModal').then((m) => m.ListingModal))

const TABS: Tab<LobbyTypeFilter>[] = [
  { value: 'all', label: 'Todo' },
  {
    value: 'product',
    label: (
      <>
        <Package className="size-4" /> Productos
      </>
    ),
  },
  {
    value: 'service',
    label: (
      <>
        <Wrench className="size-4" /> Servicios
      </>
    ),
  },
]

/**
 * Builds the place filter once for the module. It looks at a listing's `location` alone, so a
 * place named only in a title or description isn't found.
 */
const isIn = searchIn<CommunityLobbyListing>(({ location }) => [location])

/** The garage sales of the neighbours. */
export function CommunityLobby() {
  // The tab and the place are independent: changing the tab keeps the place, which then filters
  // the new tab's rows.
  const [filter, setFilter] = useState<LobbyTypeFilter>('all')
  const [place, setPlace] = useState('')
  // A new key empties the search field when its place is removed.
  const [searchRound, setSearchRound] = useState(0)
  const listings = useQuery(garageQueries.lobby(filter))
  const dialog = useProductDialog()

  // The count isn't awaited, so the dialog opens at once, even on a slow or failed request.
  const open = (listing: CommunityLobbyListing) => {
    // A failure stays unsaid: this only counts a view.
    http.post(apiPath`/api/communities/product/${listing.product_id}/view`).catch(() => undefined)
    dialog.open(productOf(listing))
  }
  // Used by both the chip with the place's name and the button in `NoneThere`. React batches the
  // two updates, so the list and the search field reset in the same render. The number itself
  // means nothing: it only has to differ from the last one.
  const leavePlace = () => {
    setPlace('')
    setSearchRound(searchRound + 1)
  }

  return (
    <div className="grid gap-4">
      <header className="grid gap-3 md:grid-cols-[1fr_22rem] md:items-end">
        <div className="flex min-h-11 flex-wrap items-center justify-between gap-x-3">
          <h1 className="text-title">Mi Comunidad</h1>
          {/* An empty list shows the link below its own text. */}
          {listings.data?.length !== 0 && <PanelLink />}
        </div>
        <LocationSearchInput
          key={searchRound}
          placeholder="Buscar en otra comunidad..."
          onLocationSelect={({ name }) => setPlace(name)}
        />
      </header>
      <Tabs label="Tipo de publicación" tabs={TABS} value={filter} onChange={setFilter}>
        {place && (
          <div className="mb-4">
            <Button look="quiet" size="small" icon={<MapPin />} onClick={leavePlace}>
              {place} <X role="img" aria-label="Quitar" />
            </Button>
          </div>
        )}
        <Loaded read={listings} failure="No pudimos cargar las publicaciones">
          {(all) => {
            // Comparing both lengths tells the two empty cases apart. With 12 rows read and none
            // in the place, `NoneThere` offers the way out; with 0 rows read, removing the place
            // wouldn't help, so `Listings` shows its own empty text.
            const found = all.filter(isIn(place))
            return found.length === 0 && all.length > 0 ? (
              <NoneThere place={place} listings={all} onLeave={leavePlace} />
            ) : (
              <Listings listings={found} onOpen={open} />
            )
          }}
        </Loaded>
      </Tabs>
      <MountOnOpen isOpen={dialog.product !== null} onClose={dialog.close}>
        <ListingModal dialog={dialog} />
      </MountOnOpen>
    </div>
  )
}

/**
 * While the list loads, or if its first read fails, `data` is undefined and the header shows this
 * link. Only a list of length 0 moves it into the empty card, so it never appears twice.
 */
const PanelLink = () => (
  <Link to={paths.garageSales} className={buttonClass({ look: 'quiet', size: 'small' })}>
    Ir a mi Panel
  </Link>
)

/**
 * Says that no post names the place, and suggests one that works: posts name a locality, not its
 * city.
 */
function NoneThere({
  place,
  listings,
  onLeave,
}: {
  place: string
  listings: CommunityLobbyListing[]
  onLeave: () => void
}) {
  // Takes the first listing that has a location, from the unfiltered rows, because the filtered
  // ones are empty here. If none has one, the sentence ends after «localidad».
  const locality = listings.find(({ location }) => location)?.location
  return (
    <Card>
      <EmptyState
        icon={<MapPin />}
        title={`Ninguna publicación nombra «${place}».`}
        action={
          <Button look="quiet" onClick={onLeave}>
            Ver todas
          </Button>
        }
      >
        Prueba con una localidad{locality && `, como ${locality}`}.
      </EmptyState>
    </Card>
  )
}

function Listings({
  listings,
  onOpen,
}: {
  listings: CommunityLobbyListing[]
  onOpen: (listing: CommunityLobbyListing) => void
}) {
  // Reached only when the read itself returned no rows, since `CommunityLobby` sends a place
  // without matches to `NoneThere`.
  if (listings.length === 0) {
    return (
      <Card>
        <EmptyState
          icon={<Package />}
          title="No hay publicaciones activas en tu comunidad."
          action={<PanelLink />}
        >
          ¡Sé el primero en iniciar una venta de garaje!
        </EmptyState>
      </Card>
    )
  }
  return (
    <ul aria-label="Publicaciones" className="grid grid-cols-2 gap-3 md:grid-cols-3 xl:grid-cols-4">
      {listings.map((listing) => (
        <li key={listing.product_id} className="grid min-w-0">
          <ListingCard listing={listing} onOpen={() => onOpen(listing)} />
        </li>
      ))}
    </ul>
  )
}
