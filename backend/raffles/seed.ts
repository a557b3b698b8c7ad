/*
 * Builds the raffles that the backend starts with: five of them, which differ in mode, way of
 * drawing and progress. Small helpers make tickets, requests and prize data, seededRaffle fills in
 * defaults, and rafflesState puts it all together. Times are counted from the moment of the call,
 * so the raffles look equally old at each start. Tickets, requests and winners are written by hand
 * and have to agree with one another, since nothing here checks them.
 */
import type { RaffleBankingInfo, RafflePrizeMeta } from '@/raffles/records'
import { PEOPLE, type PersonName } from '../server/people.ts'
import type { RafflesState, StoredRaffle, StoredRequest, Ticket } from './state.ts'

/**
 * The codes must differ, as raffleIn takes the first raffle that matches.
 */
export const RAFFLE_CODES = {
  /** For a prize, and also takes Fires. María has 417. */
  moto: '730114',
  /** For Coins. María draws it by hand. */
  coins: '506218',
  /** Finished. Valeria has won. */
  television: '318640',
  /** Made by La Espiga, with requests that wait for Luis. */
  company: '841275',
  /** For Fires, to be drawn in two hours. */
  pot: '261207',
}

const HOUR = 3_600_000
/**
 * Negative hours lie in the past: inHours(-5 * 24) is five days ago. It gives ISO text, so a field
 * in ms, such as `drawAt`, needs Date.parse around it.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString()

/**
 * The order matters, as soldToCrowd picks the owner by position. Number 2, for example, gives (2 *
 * 2 * 31 + 2 * 17) % 71 = 16, which is below all percentages used here, so it is sold; 14 % 6 = 2
 * then makes miguel its owner.
 */
const CROWD: PersonName[] = ['carlos', 'rosa', 'miguel', 'sofia', 'daniela', 'patricia']

/**
 * Gives a pair of key and value for a Map, where a later pair replaces an earlier one with the
 * same number. In the raffle `moto`, soldToCrowd also sells 417, so maria's ticket has to come
 * after the crowd's.
 */
const ticket = (idx: number, owner: PersonName, paid: number, state: Ticket['state'] = 'sold') =>
  [idx, { idx, userId: PEOPLE[owner].id, state, paid }] as const

/** Sales all over the board, the same at every start. Numbers that end in 3, 5 or 9 stay free. */
export const soldToCrowd = (range: number, price: number, percent = 60) =>
  Array.from({ length: range }, (_, index) => index + 1)
    .filter((idx) => ![3, 5, 9].includes(idx % 10) && (idx * idx * 31 + idx * 17) % 71 < percent)
    .map((idx) => ticket(idx, CROWD[(idx * 7) % CROWD.length]!, price))

/**
 * `fields` is spread last and so wins over the defaults. `startsAt` is worked out before that, and
 * follows a given `createdAt` by itself. The Map and the arrays are made anew in each call, so two
 * raffles never share tickets.
 */
export const seededRaffle = (
  code: string,
  name: string,
  host: PersonName,
  fields: Partial<StoredRaffle>,
): StoredRaffle => ({
  id: `raffle-${code}`,
  code,
  name,
  status: 'active',
  mode: 'fires',
  visibility: 'public',
  hostId: PEOPLE[host].id,
  hostUsername: host,
  entryPriceFire: 0,
  entryPriceCoin: 0,
  numbersRange: 100,
  drawMode: 'automatic',
  createdAt: inHours(-5 * 24),
  startsAt: fields.createdAt ?? inHours(-5 * 24),
  tickets: new Map(),
  requests: [],
  winners: [],
  ...fields,
})

const LUIS_ACCOUNT: RaffleBankingInfo = {
  accountHolder: 'Luis Gil',
  bankCode: '0134',
  bankName: 'Banesco Banco Universal',
  accountNumber: '0134-0000-00-0000001234',
  accountType: 'corriente',
  idNumber: 'V-12345678',
  phone: '0414-5550101',
}

/**
 * The account is copied, so that a change to one raffle's account can't show up in another's.
 */
const prize = (prizeDescription: string, fields: Partial<RafflePrizeMeta>): RafflePrizeMeta => ({
  prizeType: 'product',
  prizeDescription,
  winnersCount: 1,
  prizeImages: [],
  isPromotion: false,
  bankingInfo: { ...LUIS_ACCOUNT },
  ...fields,
})

/**
 * Each of the numbers also needs a ticket in state "requested" in the same raffle, because
 * approval looks the tickets up and sells them. The id comes from the buyer's name, so a second
 * request of the same buyer in one raffle would share it. Reference 00481523 gives document
 * V20481523 and phone +584245481523, which fits the pattern in checkBuyer.
 */
const request = (buyer: PersonName, numbers: number[], reference: string): StoredRequest => ({
  requestId: `request-${buyer}`,
  userId: PEOPLE[buyer].id,
  status: 'pending',
  numbers,
  sentAt: Date.now() - HOUR,
  form: {
    buyerName: PEOPLE[buyer].name,
    buyerDocument: `V20${reference.slice(2)}`,
    buyerPhone: `+584245${reference.slice(2)}`,
    paymentMethod: 'mobile',
    paymentReference: reference,
  },
})

/**
 * A function and not a constant, so each call gives fresh objects and times. In the finished
 * raffle, the pairs for 12 and 27 replace two crowd tickets, which keeps the count at 40. potOf
 * adds up `paid` and not the entry price: 40 * 15.7895 = 631.58, while 40 * 15.79 would give
 * 631.60. The winning number must belong to the winner's ticket.
 */
export const rafflesState = (): RafflesState => ({
  raffleSettings: { prizeModeCostFires: 300, companyModeCostFires: 800 },
  raffles: [
    seededRaffle(RAFFLE_CODES.moto, 'Moto 0 km', 'luis', {
      description: 'Una moto 150 cc',
      mode: 'prize',
      numbersRange: 1000,
      entryPriceFire: 15,
      allowFiresPayment: true,
      prizeMeta: prize('Moto 150 cc nueva, con casco y papeles al día', { prizeValue: 15_000 }),
      termsConditions: 'Se entrega en Caracas.\nEl ganador debe presentar su cédula.',
      tickets: new Map([...soldToCrowd(1000, 0, 42), ticket(417, 'maria', 15)]),
    }),
    seededRaffle(RAFFLE_CODES.coins, 'Rifa de fin de año', 'maria', {
      mode: 'coins',
      entryPriceCoin: 20,
      drawMode: 'manual',
      createdAt: inHours(-4 * 24),
      tickets: new Map(soldToCrowd(100, 20, 35)),
    }),
    seededRaffle(RAFFLE_CODES.television, 'Rifa del televisor', 'miguel', {
      description: 'El pote alcanza para un televisor',
      status: 'finished',
      numbersRange: 40,
      // Forty numbers at this price, less the commission, make the prize of 600 that is named in the inbox.
      entryPriceFire: 15.79,
      createdAt: inHours(-9 * 24),
      tickets: new Map([
        ...Array.from({ length: 40 }, (_, index) =>
          ticket(index + 1, CROWD[index % CROWD.length]!, 15.7895),
        ),
        ticket(12, 'maria', 15.7895),
        ticket(27, 'valeria', 15.7895),
      ]),
      winners: [
        {
          userId: PEOPLE.valeria.id,
          username: 'valeria',
          displayName: PEOPLE.valeria.name,
          winningNumber: 27,
        },
      ],
    }),
    seededRaffle(RAFFLE_CODES.company, 'Cesta navideña La Espiga', 'luis', {
      description: 'Tres cestas para celebrar con nuestros vecinos',
      mode: 'prize',
      visibility: 'company',
      numbersRange: 200,
      entryPriceFire: 45,
      allowFiresPayment: true,
      drawMode: 'manual',
      createdAt: inHours(-3 * 24),
      prizeMeta: prize('Cesta con pan de jamón, torta negra y ponche crema', {
        prizeValue: 9000,
        winnersCount: 3,
        prizeImages: ['/uploads/panjamon.webp'],
      }),
      companyConfig: {
        companyName: 'Panadería La Espiga',
        rifNumber: 'J-401234567',
        primaryColor: '#D97706',
        secondaryColor: '#B91C1C',
        logoUrl: '/uploads/espigalogo.webp',
      },
      requests: [request('valeria', [18, 34], '00481523'), request('carlos', [56], '77120946')],
      tickets: new Map([
        ...soldToCrowd(200, 0, 40),
        ticket(18, 'valeria', 0, 'requested'),
        ticket(34, 'valeria', 0, 'requested'),
        ticket(56, 'carlos', 0, 'requested'),
      ]),
    }),
    seededRaffle(RAFFLE_CODES.pot, 'Pote de Diciembre', 'valeria', {
      description: 'Un solo ganador se lleva todo el pote',
      entryPriceFire: 50,
      drawMode: 'scheduled',
      drawAt: Date.parse(inHours(2)),
      scheduledDrawAt: inHours(2),
      endsAt: inHours(2),
      createdAt: inHours(-2 * 24),
      tickets: new Map(soldToCrowd(100, 50)),
    }),
  ],
})
