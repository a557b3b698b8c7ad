/*
 * Keeps a form for one delivery and the last quote it got. Submitting posts the typed address and
 * subtotal for the given store, and the answer is held with that store's name, so the result still
 * names the right store after another one is chosen.
 */
import { useState } from 'react'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { Store } from '@/store/records'
import type { AdminDeliveryQuote, AdminDeliveryQuoteRequest } from '../priceRecords'

/** One delivery whose price can be asked for any store. */
export function useDeliveryTrial(store: Store | undefined) {
  const [held, setHeld] = useState<{ storeName: string; quote: AdminDeliveryQuote } | null>(null)
  const quoting = useWrite({
    // The name is taken out of the request body here; it travels along only for onSuccess.
    send: async ({
      storeName: _,
      ...delivery
    }: AdminDeliveryQuoteRequest & { storeName: string }) =>
      http.post<AdminDeliveryQuote | undefined>('/api/admin/ubicacion/quote', delivery),
    refreshes: { nothingBecause: 'a quote changes nothing' },
    success: 'Cotización generada',
    failure: 'Error al cotizar',
    // An empty answer clears the previous quote instead of leaving an outdated price on show.
    onSuccess: (quote, { storeName }) => setHeld(quote ? { storeName, quote } : null),
  })
  const form = useForm({
    initial: { to_address: '', subtotal_usdt: '0' },
    dropsWork: true,
    // Without a store nothing is sent. An emptied subtotal counts as 0.
    send: ({ to_address, subtotal_usdt }) =>
      store &&
      quoting.run({
        storeName: store.name,
        store_id: String(store.id),
        to_address,
        subtotal_usdt: toNumber(subtotal_usdt),
        costing: 'auto',
      }),
  })
  return { form, held }
}

export type DeliveryTrial = ReturnType<typeof useDeliveryTrial>
