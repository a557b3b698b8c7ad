/*
 * Maps each action on one raffle to its HTTP request, addressed by the raffle's code. The methods
 * keep no state and handle no errors: each hands back the promise of its request. Reads accept an
 * AbortSignal so that a query can drop them; writes don't.
 */
import { apiPath } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { listAt, raffleHttp } from '../raffleApi'
import type {
  Raffle,
  RaffleDetail,
  RaffleNumber,
  RaffleParticipantsReply,
  RafflePurchaseForm,
} from '../records'

/**
 * The calls about one raffle. They have their own file, as the profile needs only lists of raffles.
 */
export const roomApi = {
  getRaffle: (code: string, signal?: AbortSignal) =>
    raffleHttp.get<RaffleDetail>(apiPath`/${code}`, signal),
  // Partial lets a caller send just the fields that change.
  updateRaffle: (code: string, updates: Partial<Raffle>) =>
    raffleHttp.patch<Partial<Raffle>>(apiPath`/${code}`, updates),
  /** Cancels the raffle and refunds every buyer. */
  deleteRaffle: (code: string) => raffleHttp.delete<unknown>(apiPath`/${code}`),

  getRaffleNumbers: (code: string, signal?: AbortSignal) =>
    listAt<RaffleNumber>(apiPath`/${code}/numbers`, 'numbers', signal),
  // Gives bare numbers, whereas getRaffleNumbers gives records with state and owner.
  getMyRaffleNumbers: (code: string, signal?: AbortSignal) =>
    listAt<number>(apiPath`/${code}/my-numbers`, 'numbers', signal),
  // Takes a single number, as release and purchase do. Three picked numbers need three requests,
  // and some may succeed while others fail.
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
  // Unlike an approval, a rejection sends a body, with the reason in it.
  rejectPurchaseRequest: (code: string, requestId: WireId, reason: string) =>
    raffleHttp.post<{ message?: string }>(apiPath`/${code}/requests/${requestId}/reject`, {
      reason,
    }),
}
