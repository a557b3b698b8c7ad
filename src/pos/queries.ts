import { queryOptions } from '@tanstack/react-query'
import { backendDate } from '@/core/dates/backendClock'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { listOf, type WireId } from '@/core/wire'
import { moneyOfStore, type StoreWallet } from '@/store/money/storeWallet'
import { salesOf } from '@/store/orders/salesKey'
import { storeBySlugQuery } from '@/store/storeBySlug'
import type { StaffAppointment } from './tillRecords'

/** What the till reads. Apart from the catalogue, a failed read is silent: it must not hold up a sale. */
export const tillQueries = {
  catalogue: (slug: string) => storeBySlugQuery(slug, { pos: true }),

  /** Only the balance matters here; the dashboard's list of movements has a key of its own. */
  wallet: (storeId: WireId) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'balance'],
      queryFn: async ({ signal }) => {
        const wallet = await http.get<StoreWallet | undefined>(
          apiPath`/api/store/${storeId}/wallet`,
          { params: { limit: 1, offset: 0 }, signal, __suppress403Toast: true },
        )
        return {
          fires: toNumber(wallet?.store?.fires_wallet_balance, null),
          owedToDrivers: toNumber(wallet?.store?.fires_payable_drivers),
          address: wallet?.store?.store_wallet_address,
        }
      },
    }),

  myAppointments: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'my-appointments'],
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ appointments?: StaffAppointment[] } | undefined>(
          apiPath`/api/store/${storeId}/appointments/mine`,
          {
            params: { role: 'staff', from: backendDate().toISOString() },
            signal,
            __suppress403Toast: true,
          },
        )
        return listOf(answer?.appointments)
      },
    }),
}
