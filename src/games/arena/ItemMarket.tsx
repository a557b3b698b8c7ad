/*
 * Shows what players have for sale, with a search box and four filters, and lets the user buy. The
 * filters live in one object that is handed to `useItemMarket`, which gives back the listings to
 * show, the purchase function and whether a purchase is running. Each control changes its own key
 * of that object. A listing shows its price in one of two currencies and hands the click on its
 * button back to the page.
 */
import { Backpack } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { Button, buttonClass } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { ItemListing } from './itemRecords'
import { GameIcon } from './items/GameIcon'
import { ItemCard, ItemGrid } from './items/ItemCard'
import type { ListingFilters } from './items/queries'
import { useItemMarket } from './items/useItemMarket'

/**
 * Describes the four select fields as data. `name` must be a key of the filters, because it is
 * used both to read the current value and to write the new one.
 */
const CHOICES: {
  name: 'game' | 'category' | 'rarity' | 'sort'
  label: string
  /**
   * Pairs of the value kept in the filters and the text shown. An unset category or rarity is the
   * empty string, whereas for games it is "all".
   */
  options: [string, string][]
}[] = [
  {
    name: 'game',
    label: 'Juego',
    options: [
      ['all', 'Todos los juegos'],
      ['td', 'Revavuzu'],
      ['moba', 'Dizurede Zezad'],
    ],
  },
  {
    name: 'category',
    label: 'Categoría',
    options: [
      ['', 'Todas las categorías'],
      ['material', 'Materiales'],
      ['part', 'Piezas'],
      ['vehicle', 'Vehículos'],
      ['blueprint', 'Blueprints'],
      ['skin', 'Skins'],
      ['weapon', 'Armas'],
      ['consumable', 'Consumibles'],
    ],
  },
  {
    name: 'rarity',
    label: 'Rareza',
    options: [
      ['', 'Todas las rarezas'],
      ['common', 'Común'],
      ['uncommon', 'Poco común'],
      ['rare', 'Raro'],
      ['epic', 'Épico'],
      ['legendary', 'Legendario'],
    ],
  },
  {
    name: 'sort',
    label: 'Orden',
    options: [
      ['newest', 'Más recientes'],
      ['price_asc', 'Precio ↑'],
      ['price_desc', 'Precio ↓'],
      ['rarity', 'Rareza'],
    ],
  },
]
const ALL: ListingFilters = { game: 'all', category: '', rarity: '', sort: 'newest', search: '' }

/** The items of all games that other players sell. */
export function ItemMarket() {
  const [filters, setFilters] = useState(ALL)
  // Merges into the filters of the current render, so choosing a rarity keeps the game and the
  // search text. Two calls in one event would both start from the same filters, and the second
  // would undo the first, so pass joint changes in one call.
  const set = (changes: Partial<ListingFilters>) => setFilters({ ...filters, ...changes })
  // The query is renamed to `read` because `listings` below is the loaded array. Typing already
  // passes new filters to this hook; Enter in the search box calls for another fetch with the same
  // ones.
  const { listings: read, buyItem, isBuying } = useItemMarket(filters)
  return (
    <div className="grid gap-4">
      <header className="flex items-center justify-between gap-3">
        <h1 className="text-title">Mercado NFT TarvoQOR</h1>
        <Link to={paths.inventory} className={buttonClass({ look: 'quiet', size: 'small' })}>
          <Backpack /> <span className="max-sm:sr-only">Inventario</span>
        </Link>
      </header>
      <div className="grid grid-cols-2 gap-3 lg:grid-cols-[1.5fr_repeat(4,1fr)]">
        <TextField
          label="Buscar item"
          isLabelHidden
          type="search"
          placeholder="Buscar item..."
          value={filters.search}
          onChange={(search) => set({ search })}
          onKeyDown={({ key }) => key === 'Enter' && void read.refetch()}
          className="col-span-2 lg:col-span-1"
        />
        {CHOICES.map(({ name, label, options }) => (
          <SelectField
            key={name}
            label={label}
            isLabelHidden
            options={options.map(([value, text]) => ({ value, label: text }))}
            value={filters[name]}
            onChange={(value) => set({ [name]: value })}
          />
        ))}
      </div>
      <Loaded
        read={read}
        failure="No pudimos leer el mercado"
        skeleton={<p role="status">Cargando mercado...</p>}
      >
        {(listings) =>
          listings.length === 0 ? (
            <NoRows>No hay publicaciones activas</NoRows>
          ) : (
            <ItemGrid>
              {listings.map((listing) => (
                <Listing
                  key={listing.id}
                  {...{ listing, isBuying }}
                  onBuy={() => buyItem(listing)}
                />
              ))}
            </ItemGrid>
          )
        }
      </Loaded>
    </div>
  )
}

/**
 * `isBuying` is shared by the whole list, so one running purchase disables the buttons of the
 * other listings too and a second can't be started from them meanwhile.
 */
function Listing({
  listing,
  isBuying,
  onBuy,
}: {
  listing: ItemListing
  isBuying: boolean
  onBuy: () => void
}) {
  const { quantity, seller_name, price_fuegos, price_coins, game_source } = listing
  // A price in fires above zero decides the currency, even if there is a price in coins as well.
  // With 0 fires and 50 coins the listing shows the coin sign and "C"; with 3 fires it shows the
  // flame and "F".
  const isInFires = toNumber(price_fuegos) > 0
  return (
    <ItemCard item={listing} headEnd={<GameIcon game={game_source} />}>
      <p className="text-note text-soft">
        <b className="text-ink">x{quantity}</b> @{seller_name}
      </p>
      <div className="mt-auto flex flex-wrap items-center justify-between gap-2 pt-1">
        <b className={isInFires ? 'text-fire' : 'text-coin'}>
          <span aria-hidden>{isInFires ? '🔥' : '🪙'}</span>{' '}
          {formatShortAmount(isInFires ? price_fuegos : price_coins)} {isInFires ? 'F' : 'C'}
        </b>
        <Button look="quiet" size="small" disabled={isBuying} onClick={onBuy}>
          Comprar
        </Button>
      </div>
    </ItemCard>
  )
}
