/*
 * Turns stored raffles into the answers that clients get, without changing anything stored.
 * Counts, pots and winner fields are computed from the tickets and winners at each call, so they
 * can't drift from them. raffleView is the base of the list, detail and public views, which add or
 * remove fields depending on who looks. Viewers may be undefined, for visitors who aren't signed
 * in, and private data is given only after a check of the viewer.
 */
import { formatFires, formatUsd } from '@/core/format'
import { RAFFLE_FIRES_PER_USD } from '@/raffles/constants'
import { isNamed, shortName } from '@/raffles/names'
import type {
  PublicRaffleView,
  Raffle,
  RaffleDetail,
  RaffleListItem,
  RaffleNumber,
  RaffleParticipantsReply,
  RafflePaymentMethod,
  RafflePurchaseRequest,
  RaffleStats,
} from '@/raffles/records'
import { isAdmin } from '../server/people.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { holderOf, holdersOf } from './byHand.ts'
import {
  paidFor,
  pendingRequests,
  potOf,
  type StoredRaffle,
  type StoredRequest,
  type Ticket,
  ticketsOf,
} from './state.ts'

/**
 * The comparison by value is needed, as the default sort compares text and would put 100 before
 * 18.
 */
const indexesOf = (tickets: Ticket[]) => tickets.map(({ idx }) => idx).toSorted((a, b) => a - b)

/**
 * Without a user the result is empty, since no ticket has an undefined owner. Lapsed reservations
 * are left out by default, though their owner can still pay for them.
 */
export const numbersHeldBy = (
  raffle: StoredRaffle,
  user: StoredUser | undefined,
  states: Ticket['state'][] = ['reserved', 'requested', 'sold'],
) => indexesOf(ticketsOf(raffle, ...states).filter(({ userId }) => userId === user?.id))

export function statsOf(raffle: StoredRaffle): Required<RaffleStats> {
  const sold = ticketsOf(raffle, 'sold')
  // Counts the same list that participantsOf shows, so the two totals agree.
  const participants = holdersOf(raffle).length
  return {
    participants,
    totalParticipants: participants,
    soldNumbers: sold.length,
    reservedNumbers: ticketsOf(raffle, 'reserved', 'requested').length,
  }
}

/** A raffle as calls show it. The host's bank account is only for signed-in users in the room. */
export function raffleView(stored: StoredRaffle, { showsAccount = false } = {}): Raffle {
  // Takes the server's own fields out, so that the spread below doesn't send them. A new field of
  // StoredRaffle that clients must not see has to be named here too.
  const { tickets, requests, winners, drawAt, waitsSince, prizeMeta, ...raffle } = stored
  const { soldNumbers, reservedNumbers } = statsOf(stored)
  // A cancelled raffle shows an empty pot even if it still has sold tickets. For a prize raffle
  // potOf gives 0, so both pot fields are 0.
  const pot = stored.status === 'cancelled' ? 0 : potOf(stored)
  // Before the draw there is no first winner: the winner fields are then undefined and drop out of
  // the JSON, as does the empty list.
  const [winner] = winners
  return {
    ...raffle,
    numbersSold: soldNumbers,
    numbersReserved: reservedNumbers,
    potFires: raffle.mode === 'fires' ? pot : 0,
    potCoins: raffle.mode === 'coins' ? pot : 0,
    prizeMeta: prizeMeta && {
      ...prizeMeta,
      bankingInfo: showsAccount ? prizeMeta.bankingInfo : undefined,
      winners: winner && winners,
    },
    winnerId: winner?.userId,
    winnerUsername: winner?.username,
    winnerDisplayName: winner?.displayName,
    winnerNumber: winner?.winningNumber,
  }
}

/**
 * `myNumbers` leaves out mere reservations, unlike numbersHeldBy by default. In a prize raffle the
 * account alone doesn't make a winner: the winning name must also be the viewer's, as the number
 * may have been bought for somebody else.
 */
export const listItemOf = (raffle: StoredRaffle, viewer?: StoredUser): RaffleListItem => ({
  ...raffleView(raffle),
  myNumbers: numbersHeldBy(raffle, viewer, ['requested', 'sold']),
  firesPaid:
    raffle.mode === 'coins'
      ? 0
      : paidFor(ticketsOf(raffle, 'sold').filter(({ userId }) => userId === viewer?.id)),
  isWinner: raffle.winners.some(
    ({ userId, displayName }) =>
      userId === viewer?.id && (raffle.mode !== 'prize' || isNamed(viewer, displayName)),
  ),
  participants: statsOf(raffle).participants,
})

export function detailOf(world: World, raffle: StoredRaffle, viewer?: StoredUser): RaffleDetail {
  const [winner] = raffle.winners
  // Only the host gets the winner's contact, and only once there is a winner. An administrator who
  // isn't the host doesn't.
  const contact = winner && viewer?.id === raffle.hostId ? userIn(world, winner.userId) : undefined
  // The number may have been bought for somebody else: name, phone and e-mail are then that person's.
  const holder = contact && holderOf(world, raffle, winner!.winningNumber!, contact.id)
  // The e-mail in the purchase form comes first. The account's own address is used only if the
  // number is in the name of the account's owner, so that it isn't shown as another person's.
  return {
    raffle: raffleView(raffle, { showsAccount: viewer !== undefined }),
    stats: statsOf(raffle),
    userNumbers: numbersHeldBy(raffle, viewer),
    winner,
    winnerContact: contact && {
      displayName: holder?.name,
      username: contact.username,
      tgId: contact.tg_id,
      phone: holder?.phone,
      email:
        holder?.request?.form.buyerEmail ||
        (isNamed(contact, holder?.name) ? contact.email : undefined),
    },
    pendingRequests: mayManage(raffle, viewer) ? pendingRequests(raffle).length : undefined,
  }
}

/**
 * Numbers that aren't in the list are free, which includes lapsed ones. Requested numbers appear
 * as reserved, and the order is that of the tickets, not of the numbers.
 */
export function numbersOf(world: World, raffle: StoredRaffle): RaffleNumber[] {
  // Built once, so that a raffle with 1000 numbers doesn't search all users for each ticket.
  const names = new Map(world.users.map(({ id, username }) => [id, username]))
  return ticketsOf(raffle, 'reserved', 'requested', 'sold').map(({ idx, state, userId }) => ({
    idx,
    state: state === 'sold' ? 'sold' : 'reserved',
    ownerId: userId,
    ownerUsername: names.get(userId),
  }))
}

const METHOD_NAMES: Record<RafflePaymentMethod, string> = {
  cash: 'Efectivo',
  mobile: 'Pago Móvil',
  bank: 'Transferencia Bancaria',
  fires: 'Fuegos',
}

function requestView(
  world: World,
  raffle: StoredRaffle,
  { requestId, status, numbers, userId, form, proof }: StoredRequest,
): RafflePurchaseRequest {
  // The price is kept in Fires even for payments outside the app. Two numbers at 45 make 90 Fires,
  // which are shown in dollars, after division by the rate, unless the buyer paid with Fires.
  const fires = raffle.entryPriceFire * numbers.length
  const amount =
    form.paymentMethod === 'fires' ? formatFires(fires) : formatUsd(fires / RAFFLE_FIRES_PER_USD)
  // A price of 0 leaves `false` in the list, which the filter below removes along with other empty
  // parts.
  const payment = raffle.prizeMeta?.isPromotion
    ? ['Promoción']
    : [METHOD_NAMES[form.paymentMethod], fires > 0 && amount]
  // The buyer's account name is preferred, and the form's name stands in if there is no account.
  // `paymentProofBase64` carries the address of the stored photo, not the picture itself.
  return {
    requestId,
    status,
    numbers,
    buyerProfile: {
      displayName: userIn(world, userId)?.display_name ?? form.buyerName,
      fullName: form.buyerName,
      phone: form.buyerPhone,
      email: form.buyerEmail,
    },
    requestData: {
      reference: form.paymentReference,
      notes: [...payment, `Cédula ${form.buyerDocument}`].filter(Boolean).join(' · '),
      paymentProofBase64: proof,
    },
  }
}

/**
 * The routes use the same rule for deciding requests and cancelling, so whoever sees the requests
 * may also decide them.
 */
export const mayManage = (raffle: StoredRaffle, user: StoredUser | undefined) =>
  user !== undefined && (user.id === raffle.hostId || isAdmin(user))

export function participantsOf(
  world: World,
  raffle: StoredRaffle,
  viewer?: StoredUser,
): RaffleParticipantsReply {
  const participants = holdersOf(raffle).map(({ userId, name, numbers }) => {
    const user = userIn(world, userId)
    // A number without a name, or in the account's own name, is shown under the account. Otherwise
    // it was bought for somebody else, and signed-in viewers get a short form of that name.
    return !name || isNamed(user ?? {}, name)
      ? { displayName: user?.display_name, username: user?.username, numbers }
      : // Visitors don't see the names of people without an account.
        { displayName: viewer && shortName(name), numbers }
  })
  // Gives 0 for pending and 1 for decided, so pending requests come first. The sort is stable:
  // approved A, pending B, rejected C, pending D becomes B, D, A, C.
  const isDecided = ({ status }: StoredRequest) => Number(status !== 'pending')
  const requests =
    raffle.mode === 'prize' && mayManage(raffle, viewer)
      ? raffle.requests
          .toSorted((one, other) => isDecided(one) - isDecided(other))
          .map((request) => requestView(world, raffle, request))
      : undefined
  return { participants, totalParticipants: participants.length, requests }
}

export function publicViewOf(world: World, stored: StoredRaffle): PublicRaffleView {
  // raffleView hides the bank account by default; the ids of the host and the winner are taken out
  // here, and the owners of the numbers below.
  const { hostId, winnerId, companyConfig, ...raffle } = raffleView(stored)
  const { numbersRange, numbersSold, numbersReserved } = raffle
  // Reserved and requested numbers aren't available, but don't count as progress either. Progress
  // is rounded, so 199 sold out of 200 already shows 100.
  return {
    success: true,
    raffle,
    company: companyConfig && {
      name: companyConfig.companyName,
      rif: companyConfig.rifNumber,
      primaryColor: companyConfig.primaryColor,
      secondaryColor: companyConfig.secondaryColor,
      logoUrl: companyConfig.logoUrl,
    },
    stats: {
      totalNumbers: numbersRange,
      soldNumbers: numbersSold,
      availableNumbers: numbersRange - numbersSold - numbersReserved,
      progress: Math.round((numbersSold * 100) / numbersRange),
    },
    numbers: numbersOf(world, stored).map(({ idx, state }) => ({ idx, state })),
  }
}
