import { queryOptions } from '@tanstack/react-query'
import { showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, type WireId } from '@/core/wire'
import type { AppointmentSlot, AppointmentStaff } from '@/store/people/appointmentRecords'

/** Says a failed read once, unless its dialog is gone or asks for something else by now. */
async function read<T>(signal: AbortSignal, failure: string, ask: () => Promise<T>): Promise<T> {
  try {
    return await ask()
  } catch (error) {
    if (!signal.aborted) showFailure(error, failure)
    throw error
  }
}

/** Appointments are taken by the minute: each opening of the dialog asks anew. */
const FRESH = { staleTime: 0, gcTime: 0, retry: false } as const

export const slotsOf = (storeId: WireId) => sharedKey('appointment-slots', storeId)

export const appointmentQueries = {
  staff: (storeId: WireId, failure = 'No se pudo cargar el personal disponible') =>
    queryOptions({
      ...FRESH,
      queryKey: ['appointment-staff', storeId],
      queryFn: ({ signal }) =>
        read(signal, failure, async () => {
          const path = apiPath`/api/store/${storeId}/appointments/public-staff`
          const staff = await http.get<AppointmentStaff[]>(path, { signal })
          return listOf(staff)
        }),
    }),

  /** The free times of somebody on one day of the UTC calendar, as if `replaced` weren't held. */
  slots: (
    storeId: WireId,
    productId: WireId,
    staffId: string,
    date: string,
    replaced: string | undefined,
  ) =>
    queryOptions({
      ...FRESH,
      queryKey: [...slotsOf(storeId), productId, staffId, date, replaced],
      enabled: staffId !== '' && date !== '',
      queryFn: ({ signal }) =>
        read(signal, 'No se pudo obtener disponibilidad', async () => {
          const answer = await http.get<{ slots?: AppointmentSlot[] }>(
            apiPath`/api/store/${storeId}/appointments/availability`,
            {
              signal,
              params: {
                staff_id: staffId,
                service_product_id: productId,
                from: `${date}T00:00:00Z`,
                to: `${date}T23:59:59Z`,
                replaces_hold_id: replaced,
              },
            },
          )
          return listOf(answer?.slots)
        }),
    }),
}
