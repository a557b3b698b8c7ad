/*
 * Pins down the rules of the raffle draft: what the request carries, what holds the host back at
 * each step, which limits only warn, and what a creation costs. Each case names just the fields it
 * changes, and `draft` lays them over a new draft with a valid name. `sent` then shows the request
 * as it would look in JSON.
 */
import { expect, test } from 'vitest'
import { NO_ACCOUNT } from '../purchase/bankAccount'
import {
  companyMode,
  creationCost,
  type Draft,
  fieldMessages,
  NEW_DRAFT,
  obstacleAt,
  requestOf,
} from './draft'

const draft = (typed: Partial<Draft>): Draft => ({ ...NEW_DRAFT, name: 'Mi rifa', ...typed })
/**
 * The round trip through JSON drops keys that are undefined but keeps null, so the tests can tell
 * "not sent" from "sent as empty".
 */
const sent = (typed: Partial<Draft>) => JSON.parse(JSON.stringify(requestOf(draft(typed))))
/**
 * Enough to pass the check of the description, but the bank account is still empty.
 */
const PRIZE = { mode: 'prize', prizeDescription: 'Una moto' } as const

test('a Fires raffle sends its price and an empty prize, even after one was typed', () => {
  const typed = {
    scheduledDrawAt: '2030-01-01T20:00',
    logo: 'data:image/png',
    prizeDescription: 'Una moto',
    prizeImage: 'data:image/png',
    winnersCount: 2,
    account: { ...NO_ACCOUNT, accountNumber: '0102' },
  }
  // The typed description, winners, account, logo and date are all gone, as the mode is Fires and
  // the draw automatic. Only the picture stays, as `prizeImageBase64`.
  expect(sent(typed)).toStrictEqual({
    name: 'Mi rifa',
    description: '',
    mode: 'fires',
    visibility: 'public',
    numbersRange: 100,
    entryPrice: 10,
    termsConditions: '',
    prizeMeta: {
      prizeType: 'product',
      prizeDescription: '',
      prizeImages: [],
      winnersCount: 1,
      isPromotion: false,
      bankingInfo: { accountType: 'ahorro' },
    },
    prizeImageBase64: 'data:image/png',
    drawMode: 'automatic',
  })
  // An empty price must stay null: `Number('')` would make it 0.
  expect(sent({ entryPrice: '' }).entryPrice).toBeNull()
})

test('a promotion sends nothing about paying, and a company only what was chosen', () => {
  const body = sent({
    ...PRIZE,
    ...companyMode(true),
    isPromotion: true,
    allowFiresPayment: true,
    prizeValue: '0',
    company: { companyName: 'Acme' },
    logo: 'data:image/png',
  })
  expect(body.companyConfig).toStrictEqual({ companyName: 'Acme', logoBase64: 'data:image/png' })
  for (const field of [
    'entryPrice',
    'allowFiresPayment',
    'prizeMeta.bankingInfo',
    'prizeMeta.prizeValue',
  ]) {
    expect(body).not.toHaveProperty(field)
  }
})

// Each row holds the step, the typed fields and the expected obstacle, where undefined lets the
// host go on. The rows with 5000 numbers and a price of 20000 pass because upper limits don't
// block a step.
test.each<[number, Partial<Draft>, string | undefined]>([
  [1, { name: null }, 'Por favor ingresa un nombre válido'],
  [1, { numbersRange: 5000 }, undefined],
  [2, { entryPrice: '0.5' }, 'El precio mínimo es 1'],
  [2, { entryPrice: '20000' }, undefined],
  [2, { mode: 'prize' }, 'Por favor describe el premio'],
  [2, { ...PRIZE, account: { ...NO_ACCOUNT, accountHolder: 'A' } }, 'Por favor ingresa el banco'],
  [2, { ...PRIZE, isPromotion: true }, undefined],
  [3, companyMode(true), 'Por favor ingresa el nombre de la empresa'],
  [4, { drawMode: 'scheduled' }, 'Por favor ingresa la fecha y hora del sorteo'],
  [4, { drawMode: 'scheduled', scheduledDrawAt: '2020-01-01T20:00' }, 'La fecha debe ser futura'],
])('step %i with %j', (step, typed, obstacle) => {
  expect(obstacleAt(step, draft(typed))).toBe(obstacle)
})

test('the limit of numbers follows the company switch', () => {
  const messageFor = (typed: Partial<Draft>) => fieldMessages(draft(typed)).numbersRange
  expect(messageFor({ numbersRange: 5000 })).toBe('Máximo 1000 números')
  expect(messageFor({ numbersRange: 5000, ...companyMode(true) })).toBeUndefined()
  expect(messageFor({ numbersRange: null })).toBeUndefined()
})

// The cost of 0 guards the `??` in `creationCost`: with `||` it would turn into 200. The '500'
// shows that settings may hold text.
test('only a prize costs Fires: 200 without settings, nothing when the settings say 0', () => {
  const settings = { prizeModeCostFires: 0, companyModeCostFires: '500' }
  expect(creationCost(draft({}))).toBe(0)
  expect(creationCost(draft(PRIZE))).toBe(200)
  expect(creationCost(draft(PRIZE), settings)).toBe(0)
  expect(creationCost(draft(companyMode(true)), settings)).toBe(500)
})
