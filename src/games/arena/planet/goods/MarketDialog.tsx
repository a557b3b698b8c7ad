/*
 * Lists the offers on the market and reports the one the player wants to buy. The listings are
 * read while the dialog is open, narrowed by the chosen tab, and laid out as cards in two to four
 * columns. Each card compares the matching balance with the price of a single unit, which decides
 * whether its button works. No purchase is made here: the chosen listing goes to `onBuy`.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatAmount, formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { CardsInSight } from '@/core/screens/CardsInSight'
import type { DialogControl } from '@/core/screens/dialogPile'
import { type ItemListing, unitPriceOf } from '@/games/arena/itemRecords'
import type { PlanetState } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { ChipRow } from '@/ui/ChipRow'
import { cx } from '@/ui/cx'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { SceneDialog } from '../art/SceneDialog'
import { AssetPicture } from '../AssetPicture'
import { planetQueries } from '../queries'
import { capitalsOf, iconOf } from '../vocabulary'
import { PlanetMarketTabs } from './marketTabs'

/** The offers of other players. */
export function MarketDialog({
  state,
  onBuy,
  ...control
}: DialogControl & { state: PlanetState; onBuy: (listing: ItemListing) => void }) {
  // Holds the id of a tab, not the tab itself. It has to be an id from PlanetMarketTabs, as the
  // lookup below has no fallback for an unknown one.
  const [tab, setTab] = useState('all')
  // Both widths count from the smallest up, so the wider one is tested first for the columns. At
  // 16px per rem, a 700px window passes 40rem (640px) but not 64rem (1024px) and gets 3 columns.
  const isTablet = useMediaQuery('(width >= 40rem)', { noSsr: true })
  const isDesktop = useMediaQuery('(width >= 64rem)', { noSsr: true })
  // A closed dialog doesn't start this read. With a `staleTime` of 0 cached listings count as
  // stale at once, so opening the dialog reads them again instead of trusting offers that may be
  // gone.
  const read = useQuery({ ...planetQueries.listings, enabled: control.isOpen, staleTime: 0 })
  const { shows } = PlanetMarketTabs.find(({ id }) => id === tab)!
  // Fuegos are compared with the fires balance, any other currency with the wallet. Both sides of
  // the comparison go through `toNumber` so that it is numeric.
  const balanceIn = (currency: ItemListing['currency']) =>
    toNumber(currency === 'fuegos' ? state.firesBalance : state.walletBalance)
  return (
    <SceneDialog
      {...control}
      building="factory"
      light="#4a3714"
      title="MERCADO NFT - PLANET FORGE"
      note={`💰 ${formatAmount(state.walletBalance)} DC · 🔥 ${formatAmount(state.firesBalance)}`}
    >
      <div className="grid gap-4">
        <ChipRow
          label="Categoría"
          options={PlanetMarketTabs.map(({ id, label }) => ({ value: id, label }))}
          value={tab}
          onChange={setTab}
        />
        <Loaded read={read} failure="No pudimos leer el mercado">
          {(listings) => {
            // The tab filters listings that were already read, so changing it needs no request.
            // The message below therefore also appears when the market has offers, but none in
            // this tab.
            const shown = listings.filter(({ item_key }) => shows(item_key))
            if (shown.length === 0) {
              return <NoRows>No hay activos en esta categoría actualmente.</NoRows>
            }
            return (
              <CardsInSight
                key={tab}
                label="Ofertas"
                items={shown}
                columns={isDesktop ? 4 : isTablet ? 3 : 2}
                rowPx={260}
                keyOf={({ id }) => id}
              >
                {(listing) => (
                  <Offer
                    listing={listing}
                    isInReach={balanceIn(listing.currency) >= toNumber(unitPriceOf(listing))}
                    onBuy={() => onBuy(listing)}
                  />
                )}
              </CardsInSight>
            )
          }}
        </Loaded>
      </div>
    </SceneDialog>
  )
}

function Offer({
  listing,
  isInReach,
  onBuy,
}: {
  /**
   * The price shown is for one unit, while `quantity` is how many are offered.
   */
  listing: ItemListing
  /** The balance is enough for one unit. */
  isInReach: boolean
  onBuy: () => void
}) {
  const { item_key, quantity, seller_name, currency } = listing
  const isPremium = currency === 'fuegos'
  return (
    <article
      aria-label={capitalsOf(item_key)}
      className="grid h-full content-between justify-items-center gap-1.5 rounded-card border border-line bg-panel/90 p-3 text-center"
    >
      <span
        className={cx(
          'rounded-full px-2 py-0.5 text-[0.6875rem] font-bold text-[#1a0d02]',
          isPremium ? 'bg-[#ff4500]' : 'bg-[#fbbf24]',
        )}
      >
        {isPremium ? 'NFT PREMIUM' : 'ACTIVO'}
      </span>
      <AssetPicture itemKey={item_key} className="size-16" />
      <b className="text-note">
        {iconOf(item_key)} {capitalsOf(item_key)}
      </b>
      <span className="text-note text-soft">@{seller_name}</span>
      <span className="text-note text-soft">Cantidad: {quantity}</span>
      <b className="text-section">
        {isPremium ? '🔥' : '💰'} {formatShortAmount(unitPriceOf(listing))}
      </b>
      <Button size="small" isWide disabled={!isInReach} onClick={onBuy}>
        COMPRAR
      </Button>
    </article>
  )
}
