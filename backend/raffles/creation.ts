/*
 * Turns a host's request into a stored raffle and charges the fee for it. The whole body is
 * checked before anything in the world changes, and the later steps rely on that check wherever
 * they assert that a field is present. Prize raffles get their price per number from the prize's
 * value, while Fires raffles use the price that the host typed. The raffle joins the world last,
 * so if charging the fee throws, it is not added.
 */
import { randomInt } from 'node:crypto'
import { RAFFLE_LIMITS as LIMITS } from '@/raffles/constants'
import { pricePerNumber } from '@/raffles/prizePrice'
import type { RaffleCreateRequest } from '@/raffles/records'
import { cents, move } from '../server/money.ts'
import { keepPicture } from '../server/pictures.ts'
import type { StoredUser, World } from '../server/world.ts'
import { refuseInvalid, type StoredRaffle } from './state.ts'

/** A draw's time in ms. Without a time zone, it is Venezuela's. */
const drawTimeOf = (typed = '') =>
  Date.parse(/(Z|[+-]\d\d:\d\d)$/.test(typed) ? typed : `${typed}-04:00`)

/**
 * Both ends are included. Anything that is not a number fails, and so does NaN, so a missing field
 * counts as out of range.
 */
const isBetween = (value: unknown, least: number, most: number) =>
  typeof value === 'number' && value >= least && value <= most

/**
 * Each entry of the list is either false or a message, so all problems are collected in one pass.
 * A company raffle must be a prize raffle, since Fires mode is accepted only for the other
 * visibilities.
 */
function check(body: Partial<RaffleCreateRequest>): void {
  const { name, description, mode, visibility, numbersRange, prizeMeta, drawMode } = body
  const isCompany = visibility === 'company'
  const isPrize = mode === 'prize'
  const mostNumbers = isCompany ? LIMITS.MAX_NUMBERS_COMPANY : LIMITS.MAX_NUMBERS_NORMAL
  // The draw's date is tested as "not later than now" through a negation, because an unreadable
  // date gives NaN: every comparison with NaN is false, and a plain "earlier than now" would let
  // it pass.
  refuseInvalid([
    !isBetween(name?.trim().length, 3, LIMITS.MAX_NAME_LENGTH) &&
      `El nombre debe tener entre 3 y ${LIMITS.MAX_NAME_LENGTH} caracteres`,
    (description?.length ?? 0) > LIMITS.MAX_DESCRIPTION_LENGTH &&
      `La descripción no puede superar ${LIMITS.MAX_DESCRIPTION_LENGTH} caracteres`,
    !(isPrize || (mode === 'fires' && !isCompany)) && 'Elige un modo válido',
    !['public', 'private', 'company'].includes(visibility!) && 'Elige una visibilidad válida',
    !(Number.isInteger(numbersRange) && isBetween(numbersRange, LIMITS.MIN_NUMBERS, mostNumbers)) &&
      `La cantidad de números debe estar entre ${LIMITS.MIN_NUMBERS} y ${mostNumbers}`,
    !isPrize &&
      !isBetween(body.entryPrice, LIMITS.MIN_PRICE_FIRES, LIMITS.MAX_PRICE_FIRES) &&
      `El precio debe estar entre ${LIMITS.MIN_PRICE_FIRES} y ${LIMITS.MAX_PRICE_FIRES} fuegos`,
    isPrize && !prizeMeta?.prizeDescription?.trim() && 'Describe el premio',
    isPrize &&
      !isBetween(prizeMeta?.winnersCount, 1, numbersRange ?? mostNumbers) &&
      'Debe haber al menos un ganador, y no más ganadores que números',
    isCompany && !body.companyConfig?.companyName?.trim() && 'Falta el nombre de la empresa',
    !['automatic', 'scheduled', 'manual'].includes(drawMode!) && 'Elige cómo se hará el sorteo',
    drawMode === 'scheduled' &&
      !(drawTimeOf(body.scheduledDrawAt) > Date.now()) &&
      'La fecha del sorteo debe ser futura',
  ])
}

/** A code that no other raffle or room has, as the lobby's field accepts both. */
function freeCode({ raffles, rooms }: World): string {
  const taken = new Set([...raffles, ...rooms].map(({ code }) => code))
  for (;;) {
    // The upper bound is excluded, so codes run from 100000 to 999999 and have six digits without
    // a leading zero. Taken codes are drawn again.
    const code = String(randomInt(100_000, 1_000_000))
    if (!taken.has(code)) return code
  }
}

function prizeTerms(world: World, body: RaffleCreateRequest) {
  const { prizeDescription, winnersCount, isPromotion, bankingInfo } = body.prizeMeta
  // A missing, unreadable or negative value counts as 0, which is stored below as no value at all.
  const prizeValue = Math.max(0, Number(body.prizeMeta.prizeValue) || 0)
  // A promotion is free whatever its prize is worth. Its price of 0 also rules out payment in
  // Fires, and its banking data is dropped.
  const entryPriceFire = isPromotion ? 0 : pricePerNumber(prizeValue, body.numbersRange!)
  // The check tests only the range of winnersCount, so a fraction can arrive: 2.7 becomes 2. As it
  // is at least 1, truncating never gives 0.
  return {
    entryPriceFire,
    allowFiresPayment: body.allowFiresPayment === true && entryPriceFire > 0,
    prizeMeta: {
      prizeType: 'product',
      prizeDescription,
      prizeValue: prizeValue || undefined,
      winnersCount: Math.trunc(winnersCount),
      // Stored apart, as the room loads the raffle again with every sale.
      prizeImages: body.prizeImageBase64 ? [keepPicture(world, body.prizeImageBase64)] : [],
      isPromotion,
      bankingInfo: isPromotion ? undefined : bankingInfo,
    },
  }
}

function brandingOf(world: World, { companyConfig }: RaffleCreateRequest) {
  // The assertion holds because this runs only for company raffles, whose company name the check
  // has required.
  const { companyName = '', rifNumber, primaryColor, secondaryColor, logoBase64 } = companyConfig!
  // Without a logo, no picture is stored.
  const logoUrl = logoBase64 && keepPicture(world, logoBase64)
  return { companyName, rifNumber, primaryColor, secondaryColor, logoUrl }
}

export function createRaffle(world: World, host: StoredUser, body: RaffleCreateRequest) {
  check(body)
  const { mode, visibility, drawMode } = body
  const code = freeCode(world)
  const createdAt = new Date().toISOString()
  // A date sent with another draw mode is ignored, and the raffle then has no end date either.
  const drawAt = drawMode === 'scheduled' ? drawTimeOf(body.scheduledDrawAt) : undefined
  const scheduledDrawAt = drawAt === undefined ? null : new Date(drawAt).toISOString()
  // entryPriceFire comes from the spread in both modes: through prizeTerms for a prize, else from
  // the typed price.
  const raffle: StoredRaffle = {
    id: `raffle-${code}`,
    code,
    name: body.name.trim(),
    description: body.description,
    termsConditions: body.termsConditions,
    status: 'active',
    mode,
    visibility,
    hostId: host.id,
    hostUsername: host.username,
    numbersRange: body.numbersRange!,
    entryPriceCoin: 0,
    ...(mode === 'prize' ? prizeTerms(world, body) : { entryPriceFire: cents(body.entryPrice!) }),
    companyConfig: visibility === 'company' ? brandingOf(world, body) : undefined,
    drawMode,
    drawAt,
    scheduledDrawAt,
    createdAt,
    startsAt: createdAt,
    endsAt: scheduledDrawAt,
    tickets: new Map(),
    requests: [],
    winners: [],
  }
  const { prizeModeCostFires, companyModeCostFires } = world.raffleSettings
  // With costs of 300 and 800, a company raffle costs 800 and any other prize raffle 300. Fires
  // raffles pay nothing, as the condition below skips them.
  const cost = Number(visibility === 'company' ? companyModeCostFires : prizeModeCostFires)
  if (mode === 'prize' && cost > 0) {
    // The amount taken from the host and the amount collected by the treasury must stay equal, or
    // Fires would appear or vanish.
    move(world, host, 'fires', -cost, 'raffle_creation_fee', `Rifa "${raffle.name}"`)
    world.treasury.collect('raffle_fire_room', 'raffle_creation_fee', cost, [host.id])
  }
  world.raffles.push(raffle)
  return raffle
}
