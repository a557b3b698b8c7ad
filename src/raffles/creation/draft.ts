/*
 * Holds the rules of a raffle while its host fills in the wizard. A draft starts as `NEW_DRAFT`
 * and keeps whatever was typed, even in fields that the current mode doesn't use. `fieldMessages`
 * comments on single fields, `obstacleAt` decides whether a step can be left, and `requestOf`
 * picks the fields that apply and builds the body. The two checks differ on purpose: a text below
 * a field doesn't by itself stop the host.
 */
import { backendNow } from '@/core/dates/backendClock'
import { withCentury } from '@/core/dates/dayRange'
import { clockInVenezuela } from '@/core/dates/venezuela'
import { toDate } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { RAFFLE_LIMITS } from '../constants'
import { NO_ACCOUNT } from '../purchase/bankAccount'
import type {
  RaffleBankingInfo,
  RaffleCompanyConfig,
  RaffleCreateRequest,
  RaffleDrawMode,
  RaffleSettings,
  RaffleVisibility,
} from '../records'

const { MIN_NUMBERS, MIN_PRICE_FIRES, MAX_PRICE_FIRES, MAX_NAME_LENGTH } = RAFFLE_LIMITS
/**
 * Stands in while the settings aren't loaded or lack the cost that applies.
 */
const COST_WITHOUT_SETTINGS = 200

/** A raffle that is being created. Amounts are text, with a decimal point. */
export interface Draft {
  /** Null until it is edited: an untouched field shows no error. */
  name: string | null
  description: string
  /**
   * Null while the field is empty. That brings no message, and the request carries the null.
   */
  numbersRange: number | null
  mode: RaffleCreateRequest['mode']
  visibility: RaffleVisibility
  /**
   * An empty text means no price and is sent as null, not as 0.
   */
  entryPrice: string
  prizeDescription: string
  prizeValue: string
  winnersCount: number
  prizeImage: string
  isPromotion: boolean
  allowFiresPayment: boolean
  account: RaffleBankingInfo
  company: Partial<RaffleCompanyConfig>
  logo: string
  drawMode: RaffleDrawMode
  /**
   * Counts only while `drawMode` is 'scheduled'; otherwise a date left here is neither checked nor
   * sent.
   */
  scheduledDrawAt: string
  termsConditions: string
}

/**
 * Also the source of the prize fields in the request of a Fires raffle, so a changed default here
 * changes what such a raffle sends.
 */
export const NEW_DRAFT: Draft = {
  name: null,
  description: '',
  numbersRange: RAFFLE_LIMITS.DEFAULT_NUMBERS,
  mode: 'fires',
  visibility: 'public',
  entryPrice: '10',
  prizeDescription: '',
  prizeValue: '',
  winnersCount: 1,
  prizeImage: '',
  isPromotion: false,
  allowFiresPayment: false,
  account: NO_ACCOUNT,
  company: {},
  logo: '',
  drawMode: 'automatic',
  scheduledDrawAt: '',
  termsConditions: '',
}

/**
 * Visibility is the only mark of a company raffle. Asking for just this field lets `creationCost`
 * work on a request body as well as on a draft.
 */
export const isCompany = ({ visibility }: Pick<Draft, 'visibility'>) => visibility === 'company'

/** What the company switch changes. A company always raffles a prize. */
export const companyMode = (isOn: boolean): Partial<Draft> =>
  isOn ? { visibility: 'company', mode: 'prize' } : { visibility: 'public', company: {} }

const priceOf = ({ entryPrice }: Draft) => (entryPrice === '' ? null : Number(entryPrice))

/** In Fires. */
export function creationCost(
  draft: Pick<Draft, 'mode' | 'visibility'>,
  settings?: Partial<RaffleSettings>,
): number {
  if (draft.mode !== 'prize') return 0
  // The company cost replaces the prize cost; they aren't added up. With costs of 0 and '500', a
  // prize raffle costs 0 and a company raffle 500.
  const cost = isCompany(draft) ? settings?.companyModeCostFires : settings?.prizeModeCostFires
  return toNumber(cost ?? COST_WITHOUT_SETTINGS)
}

/** The first text that applies. */
const firstOf = (...texts: (string | false)[]) => texts.find((text) => text !== false)

/** The texts below the fields. They only warn: the back end decides about the limits. */
export function fieldMessages(draft: Draft) {
  // An untouched name is null and gives no message, while 'ab' gives the one about 3 characters.
  const { name, numbersRange: count } = draft
  const most = RAFFLE_LIMITS[isCompany(draft) ? 'MAX_NUMBERS_COMPANY' : 'MAX_NUMBERS_NORMAL']
  const price = priceOf(draft)
  return {
    name: firstOf(
      name !== null && name.length < 3 && 'El nombre debe tener al menos 3 caracteres',
      (name?.length ?? 0) > MAX_NAME_LENGTH &&
        `El nombre no puede superar ${MAX_NAME_LENGTH} caracteres`,
    ),
    numbersRange: firstOf(
      count !== null && count < MIN_NUMBERS && `Mínimo ${MIN_NUMBERS} números`,
      count !== null && count > most && `Máximo ${most} números`,
    ),
    entryPrice: firstOf(
      price !== null && price < MIN_PRICE_FIRES && `Precio mínimo ${MIN_PRICE_FIRES}`,
      price !== null && price > MAX_PRICE_FIRES && `Precio máximo ${MAX_PRICE_FIRES}`,
    ),
  }
}

function modeObstacle(draft: Draft) {
  const { account, isPromotion } = draft
  if (draft.mode === 'fires') {
    // An empty price counts as the minimum here, so it doesn't hold the host back.
    const price = priceOf(draft) ?? MIN_PRICE_FIRES
    return firstOf(price < MIN_PRICE_FIRES && `El precio mínimo es ${MIN_PRICE_FIRES}`)
  }
  if (!draft.prizeDescription) return 'Por favor describe el premio'
  // Buyers of a promotion pay nothing, so no bank account is asked for, and `requestOf` sends
  // none.
  if (isPromotion) return undefined
  // Names one missing field at a time, in this order.
  return firstOf(
    !account.accountHolder && 'Por favor ingresa el nombre del titular',
    !account.bankName && 'Por favor ingresa el banco',
    !account.accountNumber && 'Por favor ingresa el número de cuenta',
    !account.phone && 'Por favor ingresa el teléfono de contacto',
  )
}

function drawObstacle({ drawMode, scheduledDrawAt }: Draft) {
  if (drawMode !== 'scheduled') return undefined
  // The same conversion as in `requestOf`, so the time that is checked is the time that is sent.
  const time = withCentury(scheduledDrawAt)
  if (!toDate(time)) return 'Por favor ingresa la fecha y hora del sorteo'
  // A time equal to the present one is refused too.
  return firstOf(time <= clockInVenezuela(backendNow()) && 'La fecha debe ser futura')
}

/**
 * The place in the list is the step minus 1, so the order must follow the wizard's steps. A step
 * beyond the list, such as 5, has no obstacle.
 */
const OBSTACLES: ((draft: Draft) => string | undefined)[] = [
  ({ name }) => firstOf((name?.length ?? 0) < 3 && 'Por favor ingresa un nombre válido'),
  modeObstacle,
  (draft) =>
    firstOf(
      isCompany(draft) && !draft.company.companyName && 'Por favor ingresa el nombre de la empresa',
    ),
  drawObstacle,
]

/** What is missing before the wizard can leave a step. Steps count from 1. */
export const obstacleAt = (step: number, draft: Draft) => OBSTACLES[step - 1]?.(draft)

/** The body of the request. What is undefined here isn't sent. */
export function requestOf(draft: Draft): RaffleCreateRequest {
  const { mode, drawMode } = draft
  const isPrize = mode === 'prize'
  // Prize fields are sent only for a prize: they keep their text when the host changes to Fires.
  const prize = isPrize ? draft : NEW_DRAFT
  // Taken from `prize`, so a Fires raffle is never sent as a promotion, even if the draft still
  // says so.
  const { isPromotion } = prize
  // Leaves out the empty bank fields; an untouched account still sends its `accountType`.
  const filledIn = Object.entries(prize.account).filter(([, text]) => text !== '')
  return {
    name: draft.name ?? '',
    description: draft.description,
    mode,
    visibility: draft.visibility,
    numbersRange: draft.numbersRange,
    entryPrice: isPrize ? undefined : priceOf(draft),
    termsConditions: draft.termsConditions,
    prizeMeta: {
      prizeType: 'product',
      prizeDescription: prize.prizeDescription,
      prizeValue: positive(prize.prizeValue) ?? undefined,
      prizeImages: [],
      winnersCount: prize.winnersCount,
      isPromotion,
      bankingInfo: isPromotion ? undefined : Object.fromEntries(filledIn),
    },
    companyConfig: isCompany(draft)
      ? { ...draft.company, logoBase64: draft.logo || undefined }
      : undefined,
    allowFiresPayment: isPrize && !isPromotion ? draft.allowFiresPayment : undefined,
    // The picture is sent for every mode: a Fires raffle has no other.
    prizeImageBase64: draft.prizeImage || undefined,
    drawMode,
    scheduledDrawAt: drawMode === 'scheduled' ? withCentury(draft.scheduledDrawAt) : undefined,
  }
}
