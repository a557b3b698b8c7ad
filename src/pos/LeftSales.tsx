import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useAuth } from '@/core/session/session'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { tillQueries } from './queries'
import { counterOf, saleDraft } from './screen/counterOf'

/**
 * A till asks at a sign-out what becomes of its sale. The phone may have dropped that page: here its
 * cashier signs out without having opened the till again, and whoever comes next would find nothing.
 */
export function LeftSales() {
  const jobs = useQuery(staffMembershipsQuery(useAuth().user?.id))
  const left = jobs.data?.filter(({ store_id }) => saleDraft(store_id).read()?.cart.length)
  return left?.map(({ store_slug }) => <LeftSale key={store_slug} slug={store_slug} />)
}

function LeftSale({ slug }: { slug: string }) {
  const store = useQuery(tillQueries.catalogue(slug)).data?.store
  useEffect(() => {
    if (store) counterOf(store)
  }, [store])
  return null
}
