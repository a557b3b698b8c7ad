import { http } from '@/core/http'
import type { Raffle, RaffleSettings } from './records'

const BASE = '/api/raffles/v2'

const DIRECT = { isDirect: true, heedsExpiry: true }

const raffleHttp = {
  get: <T>(path: string, signal?: AbortSignal) => http.get<T>(BASE + path, { ...DIRECT, signal }),
  patch: <T>(path: string, body: unknown) => http.patch<T>(BASE + path, body, DIRECT),
}

async function rafflesAt(path: string, signal?: AbortSignal): Promise<Raffle[]> {
  const { raffles } = await raffleHttp.get<{ raffles?: Raffle[] }>(path, signal)
  return Array.isArray(raffles) ? raffles : []
}

export const raffleApi = {
  getMyRaffles: (signal?: AbortSignal) => rafflesAt('/user/my-raffles', signal),
  getParticipatedRaffles: (signal?: AbortSignal) => rafflesAt('/user/participated-raffles', signal),
  getRaffleSettings: async (signal?: AbortSignal) =>
    (await raffleHttp.get<{ data: RaffleSettings }>('/settings', signal)).data,
  updateRaffleSettings: async (settings: RaffleSettings) =>
    (await raffleHttp.patch<{ data: RaffleSettings }>('/settings', settings)).data,
}
