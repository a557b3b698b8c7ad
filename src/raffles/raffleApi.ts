import { apiPath, http } from '@/core/http'
import type { WireId } from '@/core/wire'
import type {
  Raffle,
  RaffleCreateRequest,
  RaffleDetail,
  RaffleListFilters,
  RaffleListItem,
  RaffleListPage,
  RaffleNumber,
  RaffleParticipantsReply,
  RafflePurchaseForm,
  RaffleSettings,
} from './records'

const BASE = '/api/raffles/v2'

const DIRECT = { isDirect: true, heedsExpiry: true }

const raffleHttp = {
  get: <T>(path: string, signal?: AbortSignal) => http.get<T>(BASE + path, { ...DIRECT, signal }),
  post: <T>(path: string, body?: unknown) => http.post<T>(BASE + path, body, DIRECT),
  patch: <T>(path: string, body: unknown) => http.patch<T>(BASE + path, body, DIRECT),
  delete: <T>(path: string) => http.delete<T>(BASE + path, undefined, DIRECT),
}

/** A list travels as one "status[]" for each of its values. */
function queryOf(filters: RaffleListFilters): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(filters)) {
    if (Array.isArray(value)) for (const one of value) query.append(`${name}[]`, one)
    else if (value !== undefined) query.set(name, value)
  }
  return query.size > 0 ? `?${query}` : ''
}

/** The list in a field of an answer. */
async function listAt<T>(path: string, field: string, signal?: AbortSignal): Promise<T[]> {
  const list = (await raffleHttp.get<Record<string, T[] | undefined>>(path, signal))[field]
  return Array.isArray(list) ? list : []
}

export const raffleApi = {
  listRaffles: (filters: RaffleListFilters, signal?: AbortSignal) =>
    raffleHttp.get<RaffleListPage>(queryOf(filters), signal),
  getMyRaffles: (signal?: AbortSignal) =>
    listAt<RaffleListItem>('/user/my-raffles', 'raffles', signal),
  getParticipatedRaffles: (signal?: AbortSignal) =>
    listAt<RaffleListItem>('/user/participated-raffles', 'raffles', signal),

  getRaffle: (code: string, signal?: AbortSignal) =>
    raffleHttp.get<RaffleDetail>(apiPath`/${code}`, signal),
  createRaffle: async (body: RaffleCreateRequest) =>
    (await raffleHttp.post<{ raffle: Raffle }>('', body)).raffle,
  updateRaffle: (code: string, updates: Partial<Raffle>) =>
    raffleHttp.patch<Partial<Raffle>>(apiPath`/${code}`, updates),
  /** Cancels it: every buyer is refunded. */
  deleteRaffle: (code: string) => raffleHttp.delete<unknown>(apiPath`/${code}`),

  getRaffleSettings: async (signal?: AbortSignal) =>
    (await raffleHttp.get<{ data: RaffleSettings }>('/settings', signal)).data,
  updateRaffleSettings: async (settings: RaffleSettings) =>
    (await raffleHttp.patch<{ data: RaffleSettings }>('/settings', settings)).data,

  getRaffleNumbers: (code: string, signal?: AbortSignal) =>
    listAt<RaffleNumber>(apiPath`/${code}/numbers`, 'numbers', signal),
  getMyRaffleNumbers: (code: string, signal?: AbortSignal) =>
    listAt<number>(apiPath`/${code}/my-numbers`, 'numbers', signal),
  reserveRaffleNumber: (code: string, idx: number) =>
    raffleHttp.post<unknown>(apiPath`/${code}/numbers/${idx}/reserve`),
  releaseRaffleNumber: (code: string, idx: number) =>
    raffleHttp.post<unknown>(apiPath`/${code}/numbers/${idx}/release`),
  purchaseRaffleNumber: (code: string, idx: number, form: RafflePurchaseForm) =>
    raffleHttp.post<unknown>(apiPath`/${code}/numbers/${idx}/purchase`, form),

  getParticipants: (code: string, signal?: AbortSignal) =>
    raffleHttp.get<RaffleParticipantsReply>(apiPath`/${code}/participants`, signal),
  approvePurchaseRequest: (code: string, requestId: WireId) =>
    raffleHttp.post<{ message?: string }>(apiPath`/${code}/requests/${requestId}/approve`),
  rejectPurchaseRequest: (code: string, requestId: WireId, reason: string) =>
    raffleHttp.post<{ message?: string }>(apiPath`/${code}/requests/${requestId}/reject`, {
      reason,
    }),
}
