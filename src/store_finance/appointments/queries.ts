/*
 * Builds the query options that read a store's appointments and its appointment calendars. Both
 * reads hand the query's abort signal to the request, so a cancelled query also ends its request,
 * and both pass the answer through `listOf`, as its type allows it to be undefined.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { noneYet } from '@/core/net/noneYet'
import { pollEvery } from '@/core/net/polling'
import { listOf, type WireId } from '@/core/wire'
import { salesOf } from '@/store/orders/salesKey'
import type { Appointment, AppointmentCalendar } from '@/store/people/appointmentRecords'

export const appointmentQueries = {
  // The key starts with that of `salesOf`, so invalidating that prefix marks the appointments as
  // stale too.
  list: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'appointments'],
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ appointments?: Appointment[] } | undefined>(
          apiPath`/api/store/${storeId}/appointments`,
          { signal, __suppress403Toast: true },
        )
        return listOf(answer?.appointments)
      },
    }),

  calendars: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-appointment-calendars', storeId],
      queryFn: async ({ signal }) => {
        // `noneYet` handles only a failed request: what it returns goes on to `listOf`, and what
        // it throws fails the query.
        const calendars = await http
          .get<AppointmentCalendar[] | undefined>(
            apiPath`/api/store/${storeId}/appointments/calendars`,
            { signal, __suppress403Toast: true, isPolled: true },
          )
          .catch(noneYet)
        return listOf(calendars)
      },
      // The editor may be open all day, and a save sends the whole calendar: hours that were closed on a phone
      // meanwhile must be read first.
      refetchInterval: pollEvery(60_000),
    }),
}
