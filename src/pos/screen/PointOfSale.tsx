import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { readAgain } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import { useAuth } from '@/core/session/session'
import { nameAmong, staffMembershipsQuery } from '@/store/people/staffMemberships'
import { stockOf } from '@/store/products/modifierSelection'
import { tripOf } from '@/store/products/trips'
import type { Product, Store } from '@/store/records'
import { leftOfProduct } from '@/store/stock/stock'
import { catalogueOf, type StoreCatalogue } from '@/store/storeBySlug'
import { Dock } from '@/ui/Dock'
import { toast } from '@/ui/overlays/toast'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { WorkHeader } from '@/ui/WorkHeader'
import { tillQueries } from '../queries'
import { addToPosCart, type Cart, lineOf } from '../sale/cart'
import { type Counter, isBegun, useSale } from '../sale/sale'
import { tableTotalsQuery } from '../tables/tableTabs'
import { Catalogue } from './Catalogue'
import { DESKTOP, OrderColumn, OrderSheet } from './OrderPanel'
import { DeskTools } from './orderSections'
import { SpokenOrder } from './SpokenOrder'
import { TillDialogs } from './TillDialogs'
import { useTill } from './useTill'

/** Catalogue, order and dialogs, and what a tap on a product or its scan does. */
export function PointOfSale({ store, products, categories }: StoreCatalogue) {
  const till = useTill(store)
  const { counter, dialogs } = till
  const isDesktop = useMediaQuery(DESKTOP, { noSsr: true })
  const [isExpanded, setIsExpanded] = useState(true)
  const { data: jobs = [] } = useQuery(staffMembershipsQuery(useAuth().user?.id))
  const job = jobs.find(({ store_slug }) => store_slug === store.slug)
  const name = job ? nameAmong(jobs, job) : store.name
  const tier = useSyncExternalStore(counter.watch, () => counter.sale().selectedCustomer?.tier_id)

  const add = (lines: Cart) => {
    counter.change(({ cart, inserted }) => ({
      cart: addToPosCart(cart, lines),
      // In an open payment inserted amounts stay: they may be paid already, and only the
      // addition is missing.
      inserted: dialogs.isOpen('payment') ? [] : inserted,
    }))
    setIsExpanded(true)
  }
  const pick = useStable((product: Product) => {
    const options = product.modifiers ?? []
    // A scanner also adds products under an open dialog, but not while a payment waits for its
    // answer or options are being chosen.
    const isTaken =
      (dialogs.isOpen('payment') && till.checkout.isRunning) ||
      (dialogs.isOpen('options') && options.length > 0)
    if (isTaken) {
      return void toast.error(`${product.name} no se agregó: termina esto y escanéalo otra vez`)
    }
    // Refused here, because a table's account accepts any line. Below 0 the back end decides at the sale.
    const isSoldOut = leftOfProduct(product)?.left === 0
    // Read again, as it may be back in stock: an order was cancelled, or goods have arrived.
    if (isSoldOut || options.some((one) => stockOf(one) === 0)) {
      readAgain([catalogueOf(store.slug)])
    }
    if (isSoldOut) toast.error('Stock insuficiente para este producto')
    else if (options.length > 0) dialogs.openOver('options', product)
    else {
      add([lineOf(product)])
      if (!dialogs.isEmpty) toast(`Agregado: ${product.name}`)
    }
  })

  return (
    <div className="flex items-start gap-5 max-lg:flex-wrap max-lg:gap-y-2">
      {isDesktop ? (
        <WorkHeader title={name} note="Punto de venta">
          <DeskTools till={till} />
        </WorkHeader>
      ) : (
        // Staff of several stores see which one this is: they must not sell the bread of one in the other.
        <h1 className={jobs.length > 1 ? 'basis-full truncate text-note text-soft' : 'sr-only'}>
          Punto de venta: {name}
        </h1>
      )}
      <div className="flex min-w-0 flex-1 flex-col self-stretch lg:-mb-4">
        <Catalogue
          {...{ products, categories, tier }}
          onPick={pick}
          onMissed={() => void readAhead({ ...tillQueries.catalogue(store.slug), staleTime: 0 })}
        />
        {/* On a desktop the dock has its place here: the frame's place for it lies over "Pagar". */}
        {isDesktop && <Dock className="mt-auto -mr-5 -ml-6" />}
      </div>
      {isDesktop ? (
        <OrderColumn {...{ till, isExpanded }} onExpand={setIsExpanded} />
      ) : (
        <OrderSheet till={till} />
      )}
      <TillDialogs {...{ till, products }} onAdd={add} />
      <SpokenOrder till={till} />
      <KeptSale counter={counter} />
      {till.hasTables && products.some(isKeptForTables) && <TakenAtTables store={store} />}
    </div>
  )
}

/** Returns the same function at every render, so that no dialog or toast redraws the catalogue's cards. */
function useStable<Input>(handler: (input: Input) => void): (input: Input) => void {
  const latest = useRef(handler)
  useEffect(() => {
    latest.current = handler
  })
  return (input) => latest.current(input)
}

/** If the session expires during a sale, the cashier signs in without leaving it. */
const KeptSale = ({ counter }: { counter: Counter }) =>
  isBegun(useSale(counter)) && <SignInOnTheSpot />

const isKeptForTables = (product: Product) =>
  tripOf(product) !== null || product.modifiers?.some((one) => one.tracks_stock)

/**
 * Reads the catalogue again when the tables owe something else: beds, seats and variants on any
 * table's account are off the stock.
 */
function TakenAtTables({ store }: { store: Store }) {
  const { data } = useQuery(tableTotalsQuery(store.id))
  // Only tables that owe something count: one that was opened and left empty changes nothing.
  const owed =
    data &&
    JSON.stringify(
      Object.entries(data)
        .filter(([, sum]) => sum > 0)
        .toSorted(([a], [b]) => a.localeCompare(b)),
    )
  const before = useRef(owed)
  useEffect(() => {
    if (before.current && before.current !== owed) readAgain([catalogueOf(store.slug)])
    before.current = owed
  }, [owed, store.slug])
  return null
}
