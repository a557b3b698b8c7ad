import { apiPath, http } from '@/core/net/http'
import type {
  PositionReport,
  StartedPayment,
  TransportCreateRequest,
  TransportQuote,
  TransportQuoteRequest,
  TransportRequest,
} from './records'

const INVOICE_SECONDS = 900

/** Resolves to the changed request, if the back end returns it. */
async function operate(id: string, operation: string, body?: object) {
  const path = apiPath`/api/transport/${id}/${operation}`
  return (await http.post<{ request?: TransportRequest } | undefined>(path, body))?.request ?? null
}

/** The steps of a request's life. The back end decides who may take which, and when. */
export const transportOperations = {
  /** The answer as it came: a ride, the till and a store's rates each use other figures of it. */
  quote: (request: TransportQuoteRequest) =>
    http.post<(TransportQuote & { quote?: TransportQuote }) | undefined>(
      '/api/transport/quote',
      request,
    ),
  create: async (ride: TransportCreateRequest) => {
    const path = '/api/transport/create'
    return (await http.post<{ request?: TransportRequest } | undefined>(path, ride))?.request
  },
  accept: (id: string) => operate(id, 'accept'),
  arrive: (id: string) => operate(id, 'arrive'),
  /** Photos are data URLs. */
  pickup: (id: string, photo_base64: string) => operate(id, 'pickup', { photo_base64 }),
  deliver: (id: string, photo_base64?: string) => operate(id, 'deliver', { photo_base64 }),
  confirm: (id: string) => operate(id, 'confirm'),
  cancel: (id: string) => operate(id, 'cancel'),
  boost: (id: string, add_fires: number) => operate(id, 'boost', { add_fires }),
  reportPosition: (id: string, report: PositionReport) => operate(id, 'location', report),
  startPayment: (id: string) =>
    http.post<StartedPayment | undefined>(apiPath`/api/transport/${id}/payment/start`, {
      expires_in_seconds: INVOICE_SECONDS,
    }),
  acceptStoreOrder: (orderId: string) =>
    http.post(apiPath`/api/store/order/delivery/${orderId}/accept-driver`),
}
