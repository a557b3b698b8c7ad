/*
 * Holds the example purchases and withdrawals and turns them into two views: the requests that
 * administrators decide and the lines of the users' wallets. Both views come from the same two
 * lists, so a change to an entry reaches the request and the history together. Times are given in
 * hours before now, and a decision falls REVIEW hours after its request. An entry without a
 * decision is pending.
 */
import type { FiatContext } from '@/core/money/fiat'
import type { PayoutData, PayoutMethod } from '@/wallet/payoutQueries'
import { cents, fiatSnapshot } from '../server/money.ts'
import { PEOPLE, type PersonName } from '../server/people.ts'
import { hoursAgo } from '../server/storeDays.ts'
import {
  feeOf,
  GIVEN_BACK,
  howPaid,
  type StoredFireRequest,
  type StoredRedeem,
} from './requests.ts'

/** How many hours an administrator takes. */
const REVIEW = 4

interface Purchase {
  who: PersonName
  /**
   * How long ago the request was made. An entry with a reviewer needs more than REVIEW hours, or
   * its review would lie in the future.
   */
  hours: number
  fires: number
  /** The reference of a payment in Bs, or the transaction of one in USDT. */
  paid: Pick<StoredFireRequest, 'reference' | 'tx_hash' | 'usdt_amount'>
  /**
   * Left out while pending. Here review_notes does more than hold text: its presence, even when
   * empty, marks that a person reviewed the purchase.
   */
  decision?: Pick<StoredFireRequest, 'status' | 'review_notes'>
}

/** The latest first. */
const PURCHASES: Purchase[] = [
  { who: 'valeria', hours: 1, fires: 350, paid: { reference: '118420077316' } },
  {
    who: 'daniela',
    hours: 3,
    fires: 2500,
    paid: {
      tx_hash: '5e0b7a31c94d2f68b1a07c35e9d4f2861b7c0a95d3e84f126a7b90c5d1e3f482',
      usdt_amount: 25,
    },
  },
  { who: 'patricia', hours: 20, fires: 1000, paid: { reference: '004817263905' } },
  {
    who: 'valeria',
    hours: 49,
    fires: 800,
    paid: { reference: '0001' },
    decision: { status: 'rejected', review_notes: 'Referencia inválida' },
  },
  {
    who: 'daniela',
    hours: 75,
    fires: 1500,
    paid: {
      tx_hash: 'a9c4e17b02d85f36c7e1b94a60f3d2875c8e0b19f7a64d23e5b10c98d7f2a346',
      usdt_amount: 15,
    },
    decision: { status: 'rejected', review_notes: 'El pago llegó a otra billetera' },
  },
  {
    who: 'maria',
    hours: 166,
    fires: 280,
    paid: { reference: '00451278' },
    decision: { status: 'approved', review_notes: 'Referencia verificada' },
  },
  {
    who: 'maria',
    hours: 383,
    fires: 230,
    paid: {
      tx_hash: '3f81d0c6b25e97a4083fbc1d6e52a7907d4c1e8b36f95a02c4d7e81b09f3a65c',
      usdt_amount: 2.3,
    },
    decision: { status: 'approved' },
  },
  {
    who: 'maria',
    hours: 620,
    fires: 100,
    paid: { reference: '00398114' },
    decision: { status: 'approved', review_notes: '' },
  },
]

/**
 * The order of the spreads matters: decision comes after the pending status and replaces it. The
 * purchase of 620 hours ago has empty notes, so it gets a reviewer and a review 616 hours ago; the
 * one of 383 hours ago has none and gets neither. The worth is taken from the rates passed in, not
 * from those of the day of purchase.
 */
export const seededFireRequests = (fiat: FiatContext): StoredFireRequest[] =>
  PURCHASES.map(({ who, hours, fires, paid, decision }) => ({
    id: `compra-${who}-${hours}`,
    user_id: PEOPLE[who].id,
    username: who,
    email: `${who}@example.com`,
    amount: fires,
    worth: fiatSnapshot({ fiat }, fires, 'fire_purchase'),
    ...paid,
    status: 'pending',
    created_at: hoursAgo(hours),
    checks: 1,
    ...decision,
    // Small payments that the chain confirms have no reviewer.
    ...(decision?.review_notes !== undefined && {
      reviewer_username: 'admin',
      reviewed_at: hoursAgo(hours - REVIEW),
    }),
  }))

/**
 * Used both as the users' saved data and as the source of the seeded orders. Checking it with
 * satisfies keeps the exact names, from which Withdrawal takes the people it allows.
 */
export const SAVED_PAYOUTS = {
  maria: {
    payout_cedula: 'V18452310',
    payout_phone: '+584145550100',
    payout_bank_code: '0134',
    payout_bank_name: 'Banesco',
  },
  carlos: {
    payout_cedula: 'V15220764',
    payout_phone: '+584145550103',
    payout_bank_code: '0105',
    payout_bank_name: 'Mercantil',
    payout_bank_account: '01050077340077123456',
    // An address without an owner: money sent there would be lost.
    payout_usdt_tron: 'TDemoCarlosNoEnviar111111111111111',
  },
  rosa: {
    payout_cedula: 'V21458903',
    payout_phone: '+584145550104',
    payout_bank_code: '0102',
    payout_bank_name: 'Venezuela',
    payout_bank_account: '01020501870000123456',
    payout_usdt_tron: 'TDemoRosaNoEnviar11111111111111111',
  },
} satisfies Partial<Record<PersonName, PayoutData>>

interface Withdrawal {
  /**
   * Limited to people with saved data, as the order is filled from it.
   */
  who: keyof typeof SAVED_PAYOUTS
  hours: number
  /**
   * Without the fee, which is added where the wallet lines are made.
   */
  fires: number
  method: PayoutMethod
  /**
   * Left out while pending. Unlike with purchases, any decision here gets an administrator and a
   * time, with or without notes.
   */
  decision?: Pick<StoredRedeem, 'status' | 'processor_notes' | 'transaction_id'>
}

/** The latest first. */
const WITHDRAWALS: Withdrawal[] = [
  { who: 'carlos', hours: 5, fires: 250, method: 'usdt_tron' },
  { who: 'rosa', hours: 26, fires: 300, method: 'bs' },
  {
    who: 'maria',
    hours: 216,
    fires: 200,
    method: 'bs',
    decision: {
      status: 'completed',
      processor_notes: 'Pago móvil enviado, ref. 004512',
      transaction_id: '004512',
    },
  },
  {
    who: 'carlos',
    hours: 340,
    fires: 400,
    method: 'usdt_tron',
    decision: {
      status: 'completed',
      transaction_id: 'c85f0e27a1d94b63f2c0718e5d3ab946e07f1c82b5d964a3f8e1027c6b9d5a34',
    },
  },
  {
    who: 'rosa',
    hours: 400,
    fires: 120,
    method: 'usdt_tron',
    decision: { status: 'rejected', processor_notes: 'La dirección no es de la red TRON' },
  },
  {
    who: 'maria',
    hours: 552,
    fires: 150,
    method: 'bs',
    decision: {
      status: 'rejected',
      processor_notes: 'La cédula no coincide con el titular de la cuenta',
    },
  },
]

/**
 * As with the purchases, the decision is spread last so that its status replaces the pending one.
 */
export const seededRedeems = (fiat: FiatContext): StoredRedeem[] =>
  WITHDRAWALS.map(({ who, hours, fires, method, decision }) => {
    // The wider type lets the optional fields be read for everybody, though maria's entry has
    // neither an account nor a wallet. Hers become null and an empty address below.
    const saved: PayoutData = SAVED_PAYOUTS[who]
    return {
      id: `retiro-${who}-${hours}`,
      user_id: PEOPLE[who].id,
      fires_amount: fires,
      worth: fiatSnapshot({ fiat }, fires, 'market_redeem'),
      created_at: hoursAgo(hours),
      status: 'pending',
      bank_account: saved.payout_bank_account ?? null,
      order: {
        cedula: saved.payout_cedula!,
        telefono: saved.payout_phone!,
        bank_code: saved.payout_bank_code!,
        bank_name: saved.payout_bank_name!,
        fires_amount: fires,
        wallet_address: saved.payout_usdt_tron ?? '',
        network: 'TRON',
        payout_method: method,
      },
      ...(decision && {
        ...decision,
        processed_by_username: 'admin',
        processed_at: hoursAgo(hours - REVIEW),
      }),
    }
  })

/**
 * The amount is signed: positive for what comes in, negative for what goes out. The hours may be
 * fractions, as those of commissions are worked out from dates.
 */
export type HistoryLine = [hoursAgo: number, type: string, amount: number, description?: string]

/** Somebody's purchases and withdrawals as lines of their history. */
export function movementsOfRequests(userId: string): HistoryLine[] {
  const isTheirs = ({ who }: { who: PersonName }) => PEOPLE[who].id === userId
  // Only approved purchases brought Fires, so pending and rejected ones leave no line. For maria
  // the three approved ones add up to 280 + 230 + 100 = 610. The line bears the hour of the
  // request, not of the approval.
  const bought = PURCHASES.filter(
    (purchase) => isTheirs(purchase) && purchase.decision?.status === 'approved',
  ).map(({ hours, fires, paid }): HistoryLine => [hours, 'fire_purchase', fires, howPaid(paid)])
  // Withdrawals count whatever their status, because the Fires and the fee leave the wallet at the
  // request, not at the decision.
  const withdrawn = WITHDRAWALS.filter(isTheirs).flatMap(({ hours, fires, decision }) => {
    const total = cents(fires + feeOf(fires))
    // Newest first, so the fee stands before the amount: a real request also charges the amount
    // first and then the fee.
    const lines: HistoryLine[] = [
      [hours, 'commission', -feeOf(fires), 'Comisión del retiro'],
      [hours, 'market_redeem', -fires, 'Retiro de Fuegos'],
    ]
    // A rejection adds the refund 4 hours later and keeps the two charges. For the 120 Fires of
    // 400 hours ago, 120 plus the fee return 396 hours ago, so the three lines cancel out.
    return decision?.status === 'rejected'
      ? [[hours - REVIEW, 'transfer_in', total, GIVEN_BACK] satisfies HistoryLine, ...lines]
      : lines
  })
  // Not in order of time across the two kinds; seedMovements sorts the lines together with the
  // others.
  return [...bought, ...withdrawn]
}
