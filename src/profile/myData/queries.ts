/*
 * Builds the React Query options for what the "Mis Datos" dialog reads: the fresh user, the payout
 * data, a nickname check and a Telegram link ticket. Those keyed by `opening.number` get a new
 * cache entry for each opening, so an earlier answer isn't reused. `readPayoutData` stands apart
 * from its query because the payout save also calls it directly, before and after writing.
 */
import { queryOptions } from '@tanstack/react-query'
import { logFailure, showFailure, statusOf, unlessGone } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { User } from '@/core/session/user'
import type { PayoutData } from '@/wallet/payoutQueries'
import type { NicknameCheck, TelegramLinkTicket } from '../myDataRecords'
import type { Opening } from './useOpening'

/** Read once for each opening. A failure shows at once, also without a network. */
const ONCE = { staleTime: Infinity, gcTime: 0, retry: false, networkMode: 'always' } as const

/**
 * A 404 and a null body both give `{}`, a user without payout data. Any other failure is thrown
 * again: the save merges its changes into this result, so a failed read taken for `{}` would
 * overwrite stored fields with blanks.
 */
export async function readPayoutData(userId: string): Promise<PayoutData> {
  try {
    return (await http.get<PayoutData | null>(apiPath`/api/profile/${userId}/payout-data`)) ?? {}
  } catch (error) {
    if (statusOf(error) === 404) return {}
    logFailure('Error loading payout data:', error)
    throw error
  }
}

export const myDataQueries = {
  /** Reads the user into the session. The query itself only tells whether that worked. */
  freshUser: (userId: string, opening: Opening, refreshUser: () => Promise<User | null>) =>
    queryOptions({
      ...ONCE,
      queryKey: ['my-data', userId, opening.number],
      enabled: opening.isOpen,
      // A null user becomes a rejection, so `isSuccess` stays false and the profile form can't be
      // saved over fields that were never read.
      queryFn: async () => (await refreshUser()) ?? Promise.reject(new Error('no profile')),
    }),

  payoutData: (userId: string, opening: Opening) =>
    queryOptions({
      ...ONCE,
      queryKey: ['payout-data', userId, opening.number],
      enabled: opening.isOpen,
      queryFn: () => readPayoutData(userId),
    }),

  /** An empty nickname isn't checked. */
  nickname: (nickname: string) =>
    queryOptions({
      ...ONCE,
      queryKey: ['check-nickname', nickname],
      enabled: nickname !== '',
      // Another nickname is another key, and because the signal is used, React Query aborts the
      // request for the former one.
      queryFn: ({ signal }) =>
        http
          .get<NicknameCheck>(apiPath`/api/profile/check-nickname/${nickname}`, { signal })
          .catch(unlessGone(signal, (error) => logFailure('Error checking nickname:', error))),
    }),

  // Without `enabled`, this posts as soon as a component uses it, whatever `opening.isOpen` says.
  // `retry: false` matters here, since each attempt is another POST.
  telegramTicket: (userId: string, opening: Opening) =>
    queryOptions({
      ...ONCE,
      queryKey: ['telegram-ticket', userId, opening.number],
      queryFn: async () => {
        try {
          return await http.post<TelegramLinkTicket>(apiPath`/api/profile/${userId}/link-telegram`)
        } catch (error) {
          showFailure(error, 'Error al generar enlace')
          throw error
        }
      },
    }),
}
