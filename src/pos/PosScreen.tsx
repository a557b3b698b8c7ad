/*
 * Opens the till for the store that the address names. The catalogue query decides what appears:
 * its data opens the till, a 404 or 403 has its own way out, and other failures show an error. The
 * reading ahead uses that same query, so both work on one cache entry.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { Navigate, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { fiatQuery } from '@/core/money/fiat'
import { statusOf } from '@/core/net/failures'
import { readAhead } from '@/core/net/readAhead'
import { StoreGone } from '@/core/screens/StoreGone'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { readStoreStaff } from '@/store/people/staffPermissions'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { PageSpinner } from '@/ui/Spinner'
import { tillQueries } from './queries'
import { PointOfSale } from './screen/PointOfSale'

/**
 * The staff read waits for the catalogue, as it takes the store's id from there. Without a
 * catalogue it still runs, with the slug alone.
 */
async function readStore(slug: string): Promise<void> {
  const catalogue = await readAhead(tillQueries.catalogue(slug))
  await readStoreStaff(slug, catalogue?.store.id)
}

/** Reads what the till shows first, for a visit that begins here. */
export const readTill = (slug: string) => Promise.all([readStore(slug), readAhead(fiatQuery)])

export function PosScreen() {
  const { slug = '' } = useParams()
  const catalogue = useQuery(tillQueries.catalogue(slug))
  useRaffleQueryGuard()
  // A refusal counts only while there is no data, so a till that is already open stays on the
  // screen when a later read fails.
  const refusal = catalogue.data ? undefined : statusOf(catalogue.error)
  // The toast sits in an effect that depends on the refusal, so rendering again doesn't repeat it.
  useEffect(() => {
    if (refusal === 403) toast.error('No tienes permisos para acceder al POS de esta tienda')
  }, [refusal])

  if (catalogue.data) return <PointOfSale key={catalogue.data.store.id} {...catalogue.data} />
  if (refusal === 404) return <StoreGone />
  if (refusal === 403) return <Navigate replace to={paths.lobby} />
  return hasFailed(catalogue) ? (
    <ReadFailure read={catalogue} failure="Tienda no disponible" />
  ) : (
    <PageSpinner />
  )
}
