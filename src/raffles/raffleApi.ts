/*
 * Sends the raffle requests that lists, creation and settings need, all below one base path. Each
 * call goes through the shared wrapper, which gives every request the same options and marks reads
 * as polled. Most calls then unwrap the answer, so that callers get the raffles or settings
 * themselves; the filtered list keeps its whole page, with the totals.
 */
import { withQuery } from '@/core/links/paths'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import type {
  Raffle,
  RaffleCreateRequest,
  RaffleListFilters,
  RaffleListItem,
  RaffleListPage,
  RaffleSettings,
} from './records'

const BASE = '/api/raffles/v2'

const DIRECT = { isDirect: true, heedsExpiry: true }

export const raffleHttp = {
  /** Marked as polled: a room reads its whole board again after each lost connection. */
  get: <T>(path: string, signal?: AbortSignal) =>
    http.get<T>(BASE + path, { ...DIRECT, signal, isPolled: true }),
  post: <T>(path: string, body?: unknown) => http.post<T>(BASE + path, body, DIRECT),
  patch: <T>(path: string, body: unknown) => http.patch<T>(BASE + path, body, DIRECT),
  // The undefined stands in the body's place, so that the options arrive as the third argument.
  delete: <T>(path: string) => http.delete<T>(BASE + path, undefined, DIRECT),
}

/** A filter with several values is sent as one "status[]" for each. */
function queryOf(filters: RaffleListFilters): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(filters)) {
    // Statuses "active" and "finished" become two "status[]" entries, and an empty list adds none.
    // Undefined is skipped, because it would be sent as the word "undefined".
    if (Array.isArray(value)) for (const one of value) query.append(`${name}[]`, one)
    else if (value !== undefined) query.set(name, value)
  }
  return withQuery('', query)
}

/** The list that an answer holds in this field. */
export async function listAt<T>(path: string, field: string, signal?: AbortSignal): Promise<T[]> {
  // The field may be missing from the answer, so its type admits undefined until the next line.
  const list = (await raffleHttp.get<Record<string, T[] | undefined>>(path, signal))[field]
  return listOf(list)
}

export const raffleApi = {
  listRaffles: (filters: RaffleListFilters, signal?: AbortSignal) =>
    raffleHttp.get<RaffleListPage>(queryOf(filters), signal),
  getMyRaffles: (signal?: AbortSignal) =>
    listAt<RaffleListItem>('/user/my-raffles', 'raffles', signal),
  getParticipatedRaffles: (signal?: AbortSignal) =>
    listAt<RaffleListItem>('/user/participated-raffles', 'raffles', signal),

  // The empty path posts to the base path itself.
  createRaffle: async (body: RaffleCreateRequest) =>
    (await raffleHttp.post<{ raffle: Raffle }>('', body)).raffle,

  getRaffleSettings: async (signal?: AbortSignal) =>
    (await raffleHttp.get<{ data: RaffleSettings }>('/settings', signal)).data,
  updateRaffleSettings: async (settings: RaffleSettings) =>
    (await raffleHttp.patch<{ data: RaffleSettings }>('/settings', settings)).data,
}
