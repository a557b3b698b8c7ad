import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import type { Sale } from './sale/sale'

/**
 * A till asks at a sign-out what becomes of its sale. The phone may have dropped that page: here its
 * cashier signs out without having opened the till again, and no other till would know of the order.
 */
export function LeftSales() {
  const jobs = useQuery(staffMembershipsQuery(useAuth().user?.id)).data
  useEffect(() => {
    for (const { store_id, store_slug } of jobs ?? []) {
      const sale = privateDraft<Sale>(`sale:${store_id}`, 'session').read()
      if (!sale?.cart.length) continue
      // The till's code loads only then, and is in no more pieces for it.
      import('./PosScreen').then((till) => till.openTill(store_slug)).catch(() => undefined)
    }
  }, [jobs])
  return null
}
