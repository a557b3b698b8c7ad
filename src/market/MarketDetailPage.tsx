/*
 * Shows one group, either a place or a franchise, with its contact data and its stores. The route
 * decides which kind is asked for, and the answer then decides the wording: a `place` in it gives
 * the headings of a place, and its absence those of a franchise. An answer without a group is
 * shown as a failure, although the request itself succeeded.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowLeft } from 'lucide-react'
import { Link, useMatch, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { FALLBACK_PLACE_COVER } from '@/core/settings'
import type { PublicStoreSummary } from '@/store/publicStores'
import { Section } from '@/ui/Card'
import { Loaded, NoRows, ReadFailure } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { Contact, Description, EventDates, GroupHeader } from './places/GroupDetails'
import { PLACE_LABELS } from './places/placeKinds'
import { marketQueries } from './queries'
import { StoreCard } from './stores/StoreCard'
import { StoreGrid } from './stores/StoreGrid'

/**
 * Shared by the failed read and by the answer that holds no group, so both look the same to the
 * visitor.
 */
const FAILURE = 'No se pudo cargar este detalle.'

/** A place or a franchise, with its stores. */
export function MarketDetailPage() {
  const { slug = '' } = useParams()
  // `useMatch` gives null for other paths, so `/market/franquicia/abc` asks for the franchise
  // `abc`, and whatever other route shows this page asks for a place.
  const isFranchise = useMatch('/market/franquicia/*') !== null
  // The kind is passed along with the slug, because the slug alone doesn't say which of the two is
  // meant.
  const read = useQuery(marketQueries.detail(isFranchise ? 'franquicia' : 'lugar', slug))
  return (
    <div className="grid grid-cols-1 gap-4">
      <Link
        to={paths.market}
        className="-my-1 flex min-h-11 w-fit items-center gap-2 text-note font-semibold text-accent hover:underline"
      >
        <ArrowLeft className="size-4" /> Volver al Market
      </Link>
      <Loaded read={read} failure={FAILURE} skeleton={<PageSpinner />}>
        {({ group, place, stores }) =>
          group?.id ? (
            <>
              <GroupHeader
                group={group}
                kind={place ? (PLACE_LABELS[place.place_type] ?? 'Lugar') : 'Franquicia'}
              />
              <div className="grid grid-cols-1 items-start gap-x-6 gap-y-4 lg:grid-cols-[minmax(0,1fr)_min(20rem,32%)] lg:grid-rows-[auto_1fr]">
                {group.description && <Description text={group.description} />}
                <div className="grid gap-4 empty:hidden lg:col-start-2 lg:row-span-2 lg:row-start-1">
                  <Contact group={group} />
                  {place && <EventDates place={place} />}
                </div>
                <Section
                  title={place ? 'Tiendas en este lugar' : 'Sucursales'}
                  className="lg:col-start-1"
                >
                  <Stores stores={stores} />
                </Section>
              </div>
            </>
          ) : (
            <ReadFailure read={read} failure={FAILURE} />
          )
        }
      </Loaded>
    </div>
  )
}

/**
 * The note joins what there is: «Nivel 2» and «Zapatos» give «Nivel 2 · Zapatos», and if one is
 * missing the other stands without the dot. The callback's second argument isn't needed here.
 */
const Stores = ({ stores }: { stores: PublicStoreSummary[] }) =>
  stores.length === 0 ? (
    <NoRows>No hay tiendas visibles en este momento.</NoRows>
  ) : (
    <StoreGrid stores={stores}>
      {(store, _, where) => (
        <StoreCard
          store={store}
          note={[where, store.description].filter(Boolean).join(' · ')}
          fallbackCover={FALLBACK_PLACE_COVER}
        />
      )}
    </StoreGrid>
  )
