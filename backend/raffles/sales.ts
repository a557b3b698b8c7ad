import { randomUUID } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { RAFFLE_LIMITS } from '@/raffles/constants'
import type { RafflePurchaseForm } from '@/raffles/records'
import type { Backend } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { keepPicture } from '../server/pictures.ts'
import type { StoredUser } from '../server/world.ts'
import { noteSettled } from '../shell/inbox.ts'
import { hostContact, numbersOf } from './byHand.ts'
import {
  currencyOf,
  pendingRequests,
  refuseInvalid,
  refuseWith,
  type StoredRaffle,
  type StoredRequest,
  tellRoom,
  type Ticket,
  ticketsOf,
  writeTo,
} from './state.ts'

const DRAW_AFTER_LAST_SALE_MS = 10_000
/**
 * How long the next number of one payment may take. Each number comes as a call of its own, and
 * without a bank reference only the time shows that they belong together.
 */
const SAME_PAYMENT_MS = 60_000

/** Somebody's request for a number. */
export interface Claim {
  backend: Backend
  raffle: StoredRaffle
  user: StoredUser
  idx: number
}

const isSettled = (ticket?: Ticket) => ticket?.state === 'sold' || ticket?.state === 'requested'

function refuseTaken({ idx, userId, state }: Ticket, user: StoredUser): never {
  const [mine, theirs] =
    state === 'sold'
      ? ['ya es tuyo', 'ya fue vendido']
      : ['ya espera la aprobación del organizador', 'está reservado por otro usuario']
  return refuseWith(409, `El número ${idx} ${userId === user.id ? mine : theirs}`)
}

export function reserve({ backend, raffle, user, idx }: Claim): void {
  const ticket = raffle.tickets.get(idx)
  // While the draw waits for the host, people who had a number reserved can still pay for it.
  const isOnSale = raffle.waitsSince === undefined || ticket?.userId === user.id
  if (raffle.status !== 'active') refuseWith(409, `El número ${idx} ya no está a la venta`)
  if (!isOnSale) refuseWith(409, 'La venta terminó: falta el sorteo')
  const isHeldByAnother = ticket?.state === 'reserved' && ticket.userId !== user.id
  if (ticket && (isSettled(ticket) || isHeldByAnother)) refuseTaken(ticket, user)
  const heldUntil = Date.now() + RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS
  raffle.tickets.set(idx, { idx, userId: user.id, state: 'reserved', heldUntil, paid: 0 })
  // The reservation was only extended, so the others need no event.
  if (ticket?.state === 'reserved') return
  tellRoom(backend, raffle, 'raffle:number_reserved', { raffleCode: raffle.code, userId: user.id })
}

export function release({ backend, raffle, user, idx }: Claim): void {
  const ticket = raffle.tickets.get(idx)
  if (!ticket) return
  if (isSettled(ticket) || ticket.userId !== user.id) refuseTaken(ticket, user)
  raffle.tickets.delete(idx)
  tellRoom(backend, raffle, 'raffle:number_released', { raffleCode: raffle.code })
}

export function lapseReservations(backend: Backend, raffle: StoredRaffle, now: number): void {
  const lapsed = ticketsOf(raffle, 'reserved').filter(({ heldUntil = 0 }) => heldUntil <= now)
  if (lapsed.length === 0) return
  for (const ticket of lapsed) ticket.state = 'lapsed'
  tellRoom(backend, raffle, 'raffle:number_released', { raffleCode: raffle.code })
}

function sell(backend: Backend, raffle: StoredRaffle, ticket: Ticket): void {
  const { code } = raffle
  const { idx, userId } = ticket
  ticket.state = 'sold'
  const sale = { raffleCode: code, userId, numberIdx: idx, number: idx }
  tellRoom(backend, raffle, 'raffle:number_purchased', sale)
  if (ticketsOf(raffle, 'sold').length < raffle.numbersRange) return
  const isAutomatic = raffle.drawMode === 'automatic'
  if (isAutomatic) raffle.drawAt = Date.now() + DRAW_AFTER_LAST_SALE_MS
  const message = isAutomatic ? '¡Todos los números vendidos! Sorteo en 10 segundos.' : undefined
  tellRoom(backend, raffle, 'raffle:all_sold', { code, message })
  if (raffle.drawMode !== 'manual') return
  writeTo(backend, raffle.hostId, raffle, {
    title: `"${raffle.name}" se vendió completa`,
    content: 'Ya puedes elegir el ganador en la sala de la rifa.',
    // The host has to draw by hand, and the buyers' money waits until then.
    message_type: 'sorteo_en_espera',
    waiting: raffle.code,
  })
}

function checkBuyer({ allowFiresPayment, prizeMeta }: StoredRaffle, form: RafflePurchaseForm) {
  const { paymentMethod, paymentProofBase64 } = form
  const methods = ['cash', 'mobile', 'bank', allowFiresPayment && 'fires']
  refuseInvalid([
    !form.buyerName?.trim() && 'Falta tu nombre',
    !form.buyerDocument && 'Falta tu cédula',
    !/^\+?\d{7,15}$/.test(form.buyerPhone ?? '') && 'Revisa tu número de teléfono',
    !(paymentMethod && methods.includes(paymentMethod)) && 'Esta rifa no acepta ese método de pago',
    !prizeMeta?.isPromotion &&
      (paymentMethod === 'mobile' || paymentMethod === 'bank') &&
      !form.paymentReference &&
      'Falta el número de referencia',
    paymentProofBase64?.startsWith('data:image/') === false && 'El comprobante debe ser una imagen',
  ])
}

/** Whether a form was sent again. It may now lack the photo, if the phone has dropped the page. */
const isSentAgain = (sent: RafflePurchaseForm, form: RafflePurchaseForm) =>
  isDeepStrictEqual(sent, { ...sent, ...form })

/** Saves a buyer's form, once for each payment. Gives the request if its host has to read of it. */
function keepForm(
  { backend, raffle, user, idx }: Claim,
  form: RafflePurchaseForm,
  status: 'pending' | 'approved',
): StoredRequest | null {
  const sentAt = Date.now()
  const samePayment = raffle.requests.find(
    (sent) =>
      sent.status === status &&
      sent.userId === user.id &&
      (form.paymentReference || sentAt - sent.sentAt < SAME_PAYMENT_MS) &&
      isSentAgain(sent.form, form),
  )
  if (samePayment) {
    // After a while, the host may have seen the request without this number.
    const isLate = sentAt - samePayment.sentAt >= SAME_PAYMENT_MS
    samePayment.numbers.push(idx)
    samePayment.sentAt = sentAt
    return isLate ? samePayment : null
  }
  const { paymentProofBase64: sent } = form
  // Stored apart, as the host's page loads all requests again with each new one.
  const proof = sent && keepPicture(backend.world, sent)
  const asked = {
    requestId: randomUUID(),
    userId: user.id,
    status,
    numbers: [idx],
    form,
    proof,
    sentAt,
  }
  raffle.requests.push(asked)
  return asked
}

function request(claim: Claim, form: RafflePurchaseForm): void {
  const { backend, raffle, user } = claim
  // The reservation may have lapsed, and the number be shown as free.
  tellRoom(backend, raffle, 'raffle:number_reserved', { raffleCode: raffle.code, userId: user.id })
  const asked = keepForm(claim, form, 'pending')
  // An earlier rejection ends, as it would look like the answer to this request.
  for (const { status, userId, numbers, requestId } of raffle.requests) {
    const isSame = userId === user.id && numbers.includes(claim.idx)
    if (status === 'rejected' && isSame) noteSettled(backend, requestId)
  }
  if (!asked) return
  writeTo(backend, raffle.hostId, raffle, {
    title: `Nueva solicitud en "${raffle.name}"`,
    content: `${form.buyerName} espera tu decisión. La encuentras en "Participantes".`,
    // A free raffle may have hundreds of requests, and no payments: these messages are less urgent.
    ...(!raffle.prizeMeta?.isPromotion && { message_type: 'solicitud_de_rifa' }),
    replaces: asked.requestId,
  })
}

function takeOut({ backend, raffle, idx }: Claim, asked: StoredRequest): void {
  asked.numbers = asked.numbers.filter((other) => other !== idx)
  if (asked.numbers.length > 0) return
  raffle.requests = raffle.requests.filter((other) => other !== asked)
  noteSettled(backend, asked.requestId)
}

/** Buys a number, and gives its new state. The same purchase again changes nothing. */
export function purchase(claim: Claim, form: RafflePurchaseForm): Ticket['state'] {
  const { backend, raffle, user, idx } = claim
  const ticket = raffle.tickets.get(idx)
  const isMine = ticket?.userId === user.id
  // After a lost answer, the buyer may have corrected the form: the new one replaces the first.
  const mended = pendingRequests(raffle).find(
    (asked) => isMine && asked.numbers.includes(idx) && !isSentAgain(asked.form, form),
  )
  if (isMine && isSettled(ticket) && !mended && raffle.status !== 'cancelled') return ticket.state
  if (raffle.status !== 'active') refuseWith(409, `El número ${idx} ya no está a la venta`)
  if (ticket && !isMine && ticket.state !== 'lapsed') refuseTaken(ticket, user)
  if (!isMine) return refuseWith(409, `No tienes reservado el número ${idx}`)

  const isPrize = raffle.mode === 'prize'
  if (isPrize) checkBuyer(raffle, form)
  if (isPrize && form.paymentMethod !== 'fires') {
    if (mended) takeOut(claim, mended)
    ticket.state = 'requested'
    request(claim, form)
  } else {
    const price = raffle.mode === 'coins' ? raffle.entryPriceCoin : raffle.entryPriceFire
    const type = isPrize ? 'raffle_prize_fire_payment_out' : 'raffle_number_purchase'
    const line = `Rifa "${raffle.name}", número ${idx}`
    move(backend.world, user, currencyOf(raffle), -price, type, line)
    ticket.paid = price
    if (mended) takeOut(claim, mended)
    // The form tells the host who the buyer is, in case the number wins.
    if (isPrize) keepForm(claim, form, 'approved')
    sell(backend, raffle, ticket)
  }
  return ticket.state
}

/**
 * Decides about a request: approval sells its numbers, rejection frees them. A repeated decision
 * changes nothing.
 */
export function decide(
  backend: Backend,
  raffle: StoredRaffle,
  asked: StoredRequest,
  status: 'approved' | 'rejected',
  by: StoredUser,
  reason = 'No especificada',
): void {
  if (asked.status === status) return
  if (asked.status !== 'pending') refuseWith(409, 'Esta solicitud ya fue decidida')
  asked.status = status
  noteSettled(backend, asked.requestId)
  if (raffle.waitsSince !== undefined) raffle.waitsSince = Date.now()
  const numbers = numbersOf(backend.world, { ...asked, name: asked.form.buyerName })
  // A host who sells numbers by hand decides about their own requests, and needs no unread message.
  const is_read = asked.userId === by.id
  if (status === 'approved') {
    for (const idx of asked.numbers) sell(backend, raffle, raffle.tickets.get(idx)!)
    return writeTo(backend, asked.userId, raffle, {
      title: `Tu solicitud en "${raffle.name}" fue aprobada`,
      content: `Ya participas con: ${numbers}. ¡Suerte!`,
      // Ends with the raffle, as good luck is then too late.
      waiting: raffle.code,
      is_read,
    })
  }
  for (const idx of asked.numbers) raffle.tickets.delete(idx)
  tellRoom(backend, raffle, 'raffle:number_released', { raffleCode: raffle.code })
  const lines = [`Números: ${numbers}. Razón: ${reason}`]
  if (!raffle.prizeMeta?.isPromotion && asked.userId !== raffle.hostId) {
    lines.push(
      `Si ya pagaste, comunícate con quien organiza: ${hostContact(backend.world, raffle)}.`,
    )
  }
  writeTo(backend, asked.userId, raffle, {
    title: `Tu solicitud en "${raffle.name}" fue rechazada`,
    content: lines,
    message_type: 'solicitud_rechazada',
    waiting: asked.requestId,
    is_read,
  })
}
