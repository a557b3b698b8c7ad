/*
 * Describes the two reads behind the choice of an hour: who takes appointments in a store, and
 * when one of them is free. Both turn the answer into a list and report a failure with a text for
 * the user.
 */
import { queryOptions } from '@tanstack/react-query'
import { showFailure, unlessGone } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, type WireId } from '@/core/wire'
import type { AppointmentSlot, AppointmentStaff } from '@/store/people/appointmentRecords'

/** Hours may be taken at any minute, so each opening of the dialog reads them again. */
const FRESH = { staleTime: 0, gcTime: 0, retry: false } as const

/**
 * Start of the key of each hours query of a store, whatever the service, professional or day. A
 * failed hold passes it to readAgain to refresh them together.
 */
export const slotsOf = (storeId: WireId) => sharedKey('appointment-slots', storeId)

export const appointmentQueries = {
  // The default text also applies when a caller passes undefined, as SlotChoice does without a
  // staffFailure.
  staff: (storeId: WireId, failure = 'No se pudo cargar el personal disponible') =>
    queryOptions({
      ...FRESH,
      queryKey: ['appointment-staff', storeId],
      queryFn: ({ signal }) =>
        http
          .get<AppointmentStaff[]>(apiPath`/api/store/${storeId}/appointments/public-staff`, {
            signal,
          })
          .then(listOf)
          .catch(unlessGone(signal, (error) => showFailure(error, failure))),
    }),

  /** A professional's free hours on one UTC day. The hour of `replaced` counts as free. */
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
      // Asks for the whole day: 2025-03-10 becomes 00:00:00Z to 23:59:59Z of that date. An empty
      // answer gives an empty list.
      queryFn: ({ signal }) =>
        http
          .get<{ slots?: AppointmentSlot[] }>(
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
          .then((answer) => listOf(answer?.slots))
          .catch(
            unlessGone(signal, (error) => showFailure(error, 'No se pudo obtener disponibilidad')),
          ),
    }),
}
