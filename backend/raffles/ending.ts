/*
 * Ends raffles, either with a draw or with a cancellation, and moves the money that follows from
 * it. `keepTime` looks at the active raffles and picks one of three ways: wait for the host while
 * requests are pending, cancel if nothing was sold, or draw. Both endings read the tickets and pay
 * first, then call `close`, which changes the status and deletes the unpaid tickets. The status is
 * also the guard against paying twice, because `draw` refuses a raffle that isn't active and
 * `cancel` returns at once for a cancelled one.
 */
import { randomInt } from 'node:crypto'
import { formatCoins, formatFires } from '@/core/format'
import { isNamed, shortName } from '@/raffles/names'
import type { RaffleStatus, RaffleWinner } from '@/raffles/records'
import type { Backend } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { userIn } from '../server/users.ts'
import { noteSettled } from '../shell/inbox.ts'
import { debtsOfHost, holderOf, holdersOf, hostContact, numbersOf, prizesOfHost } from './byHand.ts'
import { oldAccount } from './newAccount.ts'
import { lapseReservations } from './sales.ts'
import {
  byOwner,
  currencyOf,
  paidFor,
  pendingRequests,
  potOf,
  refuseWith,
  type StoredRaffle,
  tellRoom,
  ticketsOf,
  writeTo,
} from './state.ts'

const PATIENCE_WITH_HOST_MS = 24 * 3_600_000
const WAITS_FOR_HOST = 'El sorteo espera a que el organizador decida las solicitudes pendientes'

/** Ends the sale, and frees all numbers that aren't paid. */
function close(backend: Backend, raffle: StoredRaffle, status: RaffleStatus): void {
  raffle.status = status
  // The inbox may still hold messages under two keys, the raffle's code and its old-account key.
  // Neither asks for anything once the raffle has ended.
  for (const id of [raffle.code, oldAccount(raffle)]) noteSettled(backend, id)
  // Sold tickets stay, so the results can still be read from them.
  for (const { idx } of ticketsOf(raffle, 'reserved', 'lapsed', 'requested')) {
    raffle.tickets.delete(idx)
  }
  const change = { raffleCode: raffle.code, newStatus: status, status }
  tellRoom(backend, raffle, 'raffle:status_changed', change)
}

/**
 * Does nothing for an unknown user or a zero amount, so callers can pass a refund of 0 without a
 * check. The currency follows from the raffle.
 */
function pay(backend: Backend, raffle: StoredRaffle, userId: string, amount: number, type: string) {
  const user = userIn(backend.world, userId)
  if (!user || amount === 0) return
  move(backend.world, user, currencyOf(raffle), amount, type, `Rifa "${raffle.name}"`)
}

/** Tells a participant or the host the result, and who hands over the prizes. */
function writeResult(backend: Backend, raffle: StoredRaffle, userId: string): void {
  const { name, mode, winners, hostId } = raffle
  const pot = potOf(raffle)
  const [main] = winners
  // One account can win several places. The index counts through all winners, so it gives the true
  // place even when other people's wins are left out: the second entry is "2° lugar".
  const drawn = winners.flatMap((one, index) => {
    if (one.userId !== userId) return []
    const holder = holderOf(backend.world, raffle, one.winningNumber!, userId).name
    // An account can hold numbers for other people. A win counts as the user's own only if the
    // holder's name fits their account.
    const isOwn = isNamed(userIn(backend.world, userId) ?? {}, holder)
    return { ...one, place: `salió en ${index + 1}° lugar`, holder, isOwn }
  })
  const [first] = drawn
  const won = drawn.find(({ isOwn }) => isOwn)
  const lines = drawn.map(({ winningNumber: idx, place, holder, isOwn }) =>
    isOwn
      ? `Tu número ${idx} ${place}.`
      : `El número ${idx}, a nombre de ${holder}, ${place} de "${name}".`,
  )
  // `main` exists here, since `draw` refuses a raffle without sold numbers.
  if (!first) {
    const winner = main!.displayName ?? main!.username
    lines.push(
      `Ganó ${winner} con el número ${main!.winningNumber}. Mira el tablero y los números vendidos.`,
    )
  }
  // The host gets the list of prizes to hand over, even after drawn lines of their own. Other
  // accounts with a drawn number in a prize raffle are told whom to ask.
  if (userId === hostId) lines.push(...prizesOfHost(backend.world, raffle))
  else if (first && mode === 'prize') {
    lines.push(
      `Pide ${won ? 'tu' : 'el'} premio a quien organiza: ${hostContact(backend.world, raffle)}.`,
    )
  }
  // The title has three cases: an own win, a win of a number held for somebody else, and no win.
  // The metadata takes its number in the same order.
  writeTo(backend, userId, raffle, {
    title: won
      ? `¡Ganaste en "${name}"!`
      : first
        ? `Salió el número ${first.winningNumber}, de ${first.displayName}`
        : `Ya hay ganador en "${name}"`,
    content: lines,
    message_type: 'resultado_de_rifa',
    metadata: {
      winningNumber: (won ?? first ?? main!).winningNumber!,
      ...(pot > 0 && { prizeAmount: pot, currency: currencyOf(raffle) }),
    },
  })
}

/** Draws the winners from all paid numbers, pays them and tells everybody. Gives the main winner. */
export function draw(backend: Backend, raffle: StoredRaffle): RaffleWinner {
  const sold = ticketsOf(raffle, 'sold')
  if (raffle.status !== 'active') refuseWith(409, 'Esta rifa ya no está activa')
  // These buyers may have paid already.
  if (pendingRequests(raffle).length > 0) refuseWith(409, WAITS_FOR_HOST)
  if (sold.length === 0) refuseWith(409, 'Para sortear necesitas al menos 1 número vendido')

  // The copy loses a ticket with each place, while `sold` must stay whole for the payments and
  // messages below.
  const urn = [...sold]
  // With 2 numbers sold and 3 places promised, only 2 winners are drawn.
  const places = Math.min(raffle.prizeMeta?.winnersCount ?? 1, urn.length)
  raffle.winners = Array.from({ length: places }, () => {
    // `splice` takes the ticket out of the urn, so a number can't win twice. An account with
    // several numbers can.
    const { userId, idx } = urn.splice(randomInt(urn.length), 1)[0]!
    const user = userIn(backend.world, userId)
    // Numbers sold by hand belong to the person named in the form, not to the seller's account.
    const holder = raffle.mode === 'prize' && holderOf(backend.world, raffle, idx, userId).name
    const displayName = holder ? shortName(holder) : user?.display_name
    return { userId, username: user?.username, displayName, winningNumber: idx }
  })
  const winner = raffle.winners[0]!
  const pot = potOf(raffle)
  // In a prize raffle the host receives what buyers paid in the app, and the prize itself is
  // handed over outside. In the other modes the main winner receives the pot.
  if (raffle.mode === 'prize') {
    pay(backend, raffle, raffle.hostId, paidFor(sold), 'raffle_prize_fire_payment_in')
  } else {
    pay(backend, raffle, winner.userId, pot, 'game_win')
    if (raffle.mode === 'fires') {
      // What the pot leaves over goes to the treasury: 10 numbers at 10 Fires bring 100, and with
      // a pot of 95 the share is 5.
      const share = paidFor(sold) - pot
      backend.world.treasury.collect(
        'raffle_fire_room',
        'raffle_fire_room',
        share,
        sold.map(({ userId }) => userId),
      )
    }
  }
  close(backend, raffle, 'finished')

  const { userId: id, username, displayName, winningNumber } = winner
  const winnerName = displayName ?? username
  tellRoom(backend, raffle, 'raffle:winner_drawn', {
    raffleCode: raffle.code,
    winner: { id, username, displayName },
    winnerId: id,
    winnerDisplayName: displayName,
    winnerUsername: username,
    winnerName,
    winningNumber,
  })
  // The set keeps a host who also owns numbers from getting two messages.
  for (const userId of new Set([...byOwner(sold).keys(), raffle.hostId])) {
    writeResult(backend, raffle, userId)
  }
  return winner
}

/** Cancels a raffle: refunds all Fires and Coins once, and tells everybody the reason. */
export function cancel(backend: Backend, raffle: StoredRaffle, why: string): void {
  // A repeated cancellation ends here without an error, before any refund is paid again.
  if (raffle.status === 'cancelled') return
  if (raffle.status === 'finished') refuseWith(409, 'Esta rifa ya fue sorteada')
  // Buyers, debts and holders are read before the requests are rejected and `close` deletes the
  // requested tickets. Read later, they would miss the people who were still waiting for a
  // decision.
  const buyers = byOwner(ticketsOf(raffle, 'sold', 'requested'))
  const debts = debtsOfHost(backend.world, raffle)
  const holders = holdersOf(raffle, 'requested')
  for (const asked of pendingRequests(raffle)) {
    asked.status = 'rejected'
    noteSettled(backend, asked.requestId)
  }
  for (const userId of new Set([...buyers.keys(), raffle.hostId])) {
    // A host without numbers gets an empty list, so the refund is 0 and `pay` does nothing.
    const tickets = buyers.get(userId) ?? []
    const refund = paidFor(tickets)
    const isHost = userId === raffle.hostId
    const own = holders.filter((holder) => holder.userId === userId)
    // One ticket without a payment in the app is enough. A buyer who paid for some numbers in
    // Fires and for others by hand reads both sentences.
    const paidOutside =
      !isHost && !raffle.prizeMeta?.isPromotion && tickets.some(({ paid }) => paid === 0)
    pay(backend, raffle, userId, refund, 'raffle_refund')
    const sentences = [
      why,
      refund > 0 &&
        `Te devolvimos ${raffle.mode === 'coins' ? formatCoins(refund) : formatFires(refund)}.`,
      paidOutside &&
        `Lo que pagaste fuera de la aplicación te lo devuelve ${hostContact(backend.world, raffle)}.`,
    ]
    writeTo(backend, userId, raffle, {
      title: `La rifa "${raffle.name}" fue cancelada`,
      content: [
        sentences.filter(Boolean).join(' '),
        ...(isHost ? debts : own.map((one) => `Números: ${numbersOf(backend.world, one)}`)),
      ],
    })
  }
  // Comes after the loop, so an error while refunding leaves the raffle active.
  close(backend, raffle, 'cancelled')
  tellRoom(backend, raffle, 'raffle:cancelled', { raffleCode: raffle.code })
}

/**
 * Runs on each `keepTime` while requests are pending. The first run notes the time and tells the
 * room and the host; later runs stay silent until 24 hours have passed since that note, not since
 * `drawAt`. A wait noted at hour 3 ends in a cancellation from hour 27 on.
 */
function waitForHost(backend: Backend, raffle: StoredRaffle, now: number): void {
  if (raffle.waitsSince === undefined) {
    raffle.waitsSince = now
    const news = { code: raffle.code, message: WAITS_FOR_HOST }
    tellRoom(backend, raffle, 'raffle:draw_cancelled', news)
    writeTo(backend, raffle.hostId, raffle, {
      title: `El sorteo de "${raffle.name}" te espera`,
      content: 'Decide las solicitudes pendientes. Sin decisión en 24 horas, la rifa se cancela.',
      message_type: 'sorteo_en_espera',
      waiting: raffle.code,
    })
  } else if (now - raffle.waitsSince >= PATIENCE_WITH_HOST_MS) {
    cancel(backend, raffle, 'El organizador no decidió las solicitudes en 24 horas.')
  }
}

/** Ends reservations and starts draws that are due. A test can pass a later `now`. */
export function keepTime(backend: Backend, now = Date.now()): void {
  for (const raffle of backend.world.raffles) {
    if (raffle.status !== 'active') continue
    // Comes before the check of `drawAt`, so reservations also lapse in raffles that have no draw
    // time or a later one.
    lapseReservations(backend, raffle, now)
    if (raffle.drawAt === undefined || raffle.drawAt > now) continue
    // Pending requests are checked before the sold numbers, as an approval can still turn a raffle
    // without sales into one that can be drawn. These checks also cover the cases that `draw`
    // would refuse with an error, which would stop the loop for the remaining raffles.
    if (pendingRequests(raffle).length > 0) waitForHost(backend, raffle, now)
    else if (ticketsOf(raffle, 'sold').length === 0) {
      cancel(backend, raffle, 'Llegó la hora del sorteo sin números vendidos.')
    } else {
      if (raffle.drawMode === 'scheduled') {
        tellRoom(backend, raffle, 'raffle:drawing_scheduled', { code: raffle.code })
      }
      draw(backend, raffle)
    }
  }
}
