/*
 * Lists the player's items from the different games, with tabs that narrow the list. The inventory
 * is read once through `useGameInventory`, and the chosen tab's `fits` test then filters it on the
 * client, so changing tabs passes nothing new to the read. What passes the test goes to `Items`,
 * which draws the cards or a note that there are none.
 */
import {
  Award,
  Box,
  Car,
  Cog,
  Gem,
  LayoutGrid,
  Repeat,
  ScrollText,
  Shield,
  Store,
  Swords,
} from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { ChipRow } from '@/ui/ChipRow'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { GameItem } from './itemRecords'
import { ItemCard, ItemGrid } from './items/ItemCard'
import { useGameInventory } from './items/useGameInventory'

/**
 * Global items belong to no single game, so they pass for both: an item from "global" appears
 * under the "td" tab and the "moba" tab, while one from "td" appears just under its own.
 */
const isFrom = (game: string) => (item: GameItem) =>
  item.game_source === game || item.game_source === 'global'

/**
 * `name` is the chip's text and also the value kept in state, so names must be unique. The tests
 * may overlap: a tradable "td" item shows under three tabs or more.
 */
const TABS = [
  { name: 'Todos', Icon: LayoutGrid, fits: () => true },
  { name: 'Revavuzu', Icon: Shield, fits: isFrom('td') },
  { name: 'Dizurede Zezad', Icon: Swords, fits: isFrom('moba') },
  { name: 'Tradeables', Icon: Repeat, fits: (item: GameItem) => item.is_tradable },
  { name: 'NFT', Icon: Gem, fits: (item: GameItem) => item.is_nft_eligible },
]

/**
 * Categories absent from this table, such as "part", get the cog in `Items`. `Partial` makes the
 * type admit that a lookup can fail.
 */
const CATEGORY_ICONS: Partial<Record<string, typeof Box>> = {
  material: Box,
  weapon: Box,
  consumable: Box,
  vehicle: Car,
  blueprint: ScrollText,
  skin: Award,
  badge: Award,
}
const GAMES: Partial<Record<string, string>> = { td: 'Revavuzu', moba: 'Dizurede Zezad' }

/** The player's items from all games. */
export function InventoryPage() {
  const inventory = useGameInventory()
  // Must be a name from `TABS`, since the lookup of the filter below asserts that it finds one.
  // The chips offer no other values.
  const [tab, setTab] = useState('Todos')
  return (
    <div className="grid gap-4">
      <header className="flex items-center justify-between gap-3">
        <h1 className="text-title">Inventario TarvoQOR</h1>
        <Link to={paths.itemMarket} className={buttonClass({ look: 'quiet', size: 'small' })}>
          <Store /> <span className="max-sm:sr-only">Mercado</span>
        </Link>
      </header>
      <ChipRow
        label="Items"
        options={TABS.map(({ name, Icon }) => ({
          value: name,
          label: (
            <span className="flex items-center gap-2">
              <Icon className="size-4.5" /> {name}
            </span>
          ),
        }))}
        value={tab}
        onChange={setTab}
      />
      <Loaded
        read={inventory}
        failure="No pudimos leer tu inventario"
        skeleton={<p role="status">Cargando inventario...</p>}
      >
        {(items) => <Items items={items.filter(TABS.find(({ name }) => name === tab)!.fits)} />}
      </Loaded>
    </div>
  )
}

/**
 * Gets the list after filtering, so the note appears for an empty tab as well as for an empty
 * inventory.
 */
function Items({ items }: { items: GameItem[] }) {
  if (items.length === 0) return <NoRows>No tienes items en esta categoría</NoRows>
  return (
    <ItemGrid>
      {items.map((item) => {
        const Icon = CATEGORY_ICONS[item.category] ?? Cog
        return (
          <ItemCard
            key={item.id}
            item={item}
            head={
              <span className="flex items-center gap-1.5 text-note text-soft">
                <Icon aria-hidden className="size-4" /> {item.category}
              </span>
            }
          >
            <p className="text-note text-soft">
              <b className="text-body text-ink">x{item.quantity}</b>{' '}
              {GAMES[item.game_source] ?? 'Global'}
            </p>
          </ItemCard>
        )
      })}
    </ItemGrid>
  )
}
