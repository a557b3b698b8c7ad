import { backendNow } from '@/core/dates/backendClock'
import { withCentury } from '@/core/dates/dayRange'
import { typedDay } from '@/core/dates/typedYear'
import { storeClock } from '@/core/dates/venezuela'
import { countOf, formatMoment, toDate } from '@/core/format'
import { safeHref } from '@/core/links/sitePaths'
import { positive, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { TravelPlan } from '@/store/records'
import { type FieldKind, PLAN_FIELDS, type PlanField } from './planFields'

/** A travel plan as its form holds it. */
export type TravelPlanDraft = Record<PlanField[0], string> & {
  is_active: boolean
  is_public_visible: boolean
}

export const planIn = (plans: readonly TravelPlan[], productId: string) =>
  plans.findLast(({ product_id }) => sameId(product_id, productId))

const entriesOf = (lines: unknown[]) => lines.map((line) => String(line).trim()).filter(Boolean)

/** "2027-02-12T08:00", as a field takes it. The time is Venezuela's, wherever it is typed. */
export const clockTimeOf = (value: string | null | undefined): string =>
  toDate(storeClock(value))
    ?.toLocaleString('sv', { dateStyle: 'short', timeStyle: 'short' })
    .replace(' ', 'T') ?? ''

function textOf(kind: FieldKind, value: unknown): string {
  switch (kind) {
    case 'moment':
      return clockTimeOf(value as string | undefined)
    case 'count':
      return String(toNumber(value, ''))
    case 'lines':
      return Array.isArray(value) ? entriesOf(value).join('\n') : ''
    case 'list':
    case 'object':
      return Object.keys(value ?? {}).length > 0 ? JSON.stringify(value, null, 2) : ''
    default:
      return typeof value === 'string' ? value : ''
  }
}

export const draftOf = (plan: TravelPlan = {}): TravelPlanDraft =>
  ({
    ...Object.fromEntries(PLAN_FIELDS.map(([name, kind]) => [name, textOf(kind, plan[name])])),
    is_active: plan.is_active !== false,
    is_public_visible: plan.is_public_visible === true,
  }) as TravelPlanDraft

/** The value of a JSON text; undefined if the text isn't JSON. */
function jsonIn(text: string, whenEmpty: object): unknown {
  try {
    return text.trim() ? JSON.parse(text) : whenEmpty
  } catch {
    return undefined
  }
}

function valueOf(kind: FieldKind, text: string): unknown {
  switch (kind) {
    case 'moment':
      return withCentury(text) || null
    case 'count':
      return toNumber(text, null)
    case 'lines':
      return entriesOf(text.split('\n'))
    case 'list':
      return jsonIn(text, [])
    case 'object':
      return jsonIn(text, {})
    default:
      return text
  }
}

export const bodyOf = (draft: TravelPlanDraft): TravelPlan => ({
  ...Object.fromEntries(PLAN_FIELDS.map(([name, kind]) => [name, valueOf(kind, draft[name])])),
  total_capacity: toNumber(draft.total_capacity),
  is_active: draft.is_active,
  is_public_visible: draft.is_public_visible,
})

const isBadLink = (url: unknown) => typeof url === 'string' && url.trim() !== '' && !safeHref(url)

function objectionTo([name, kind, label]: PlanField, draft: TravelPlanDraft): string | false {
  const text = draft[name]
  const value = valueOf(kind, text)
  const badLink = `${label}: usa una dirección que empiece con https://`
  if (name === 'destination') return !text.trim() && 'El destino es obligatorio'
  // Without a capacity, seats would be sold without limit.
  if (name === 'total_capacity') return !positive(value) && 'Escribe la capacidad total del viaje'
  if (name === 'return_at') {
    // Moving a weekly trip to its next date leaves the last return in place, which is then too early.
    const isEarlier = withCentury(text) < withCentury(draft.departure_at)
    return text !== '' && isEarlier && 'El retorno es antes de la salida'
  }
  if (kind === 'link') return isBadLink(text) && badLink
  if (kind === 'object') {
    const isObject = value instanceof Object && !Array.isArray(value)
    return !isObject && `El campo ${name} debe ser un JSON objeto válido`
  }
  if (kind !== 'list') return false
  if (!Array.isArray(value)) return `El campo ${name} debe ser un JSON array válido`
  return value.some((entry: { url?: unknown } | null) => isBadLink(entry?.url)) && badLink
}

/** The first field that keeps a plan from being saved, and why. */
export function firstObjection(draft: TravelPlanDraft) {
  return PLAN_FIELDS.flatMap((field) => {
    const text = objectionTo(field, draft)
    return text ? [{ name: field[0], text }] : []
  }).at(0)
}

/** Whether a time has passed by the back end's clock in Venezuela, as a phone's own may be wrong. */
const isPast = (time: string, now = backendNow()): boolean => {
  const moment = typedDay(time)
  return moment !== '' && moment <= clockTimeOf(new Date(now).toISOString())
}

/** Warns below the departure and the booking deadline: a trip with a past one can't be booked. */
export const pastDoubt = (time: string): string | false =>
  isPast(time) && 'Ya pasó: nadie puede reservar.'

/**
 * Asks before a departure with sold seats is moved: it may have been meant for the next trip. A departure that
 * has left needs no question, as another date is another trip.
 */
export function questionBeforeMoving(
  plan: TravelPlan | undefined,
  { departure_at }: Pick<TravelPlanDraft, 'departure_at'>,
): string | null {
  const sold = toNumber(plan?.booked_count)
  const known = draftOf(plan).departure_at
  if (departure_at === known || sold === 0 || !known || isPast(known)) return null
  return `Ya hay ${countOf(sold, 'cupo vendido', 'cupos vendidos')} para el ${formatMoment(known)}. Para vender otra fecha, crea otro servicio. ¿Cambiar la salida para todos?`
}

/**
 * Offers to take the travellers of a past departure along to a new date; null if there are none. They have left
 * already, unless the trip was called off, for example because of the wind.
 */
export function leftBehind(
  plan: TravelPlan | undefined,
  { departure_at }: Pick<TravelPlanDraft, 'departure_at'>,
  now?: number,
): string | null {
  const known = draftOf(plan).departure_at
  const sold = toNumber(plan?.booked_count)
  if (sold === 0 || !isPast(known, now) || isPast(departure_at, now)) return null
  return `La salida del ${formatMoment(known)} se suspendió: ${countOf(sold, 'cupo vendido pasa', 'cupos vendidos pasan')} a la nueva fecha`
}

/** The usable part of a stored draft: its known fields, with numbers as text. */
export function restored(stored: unknown): Partial<TravelPlanDraft> {
  const held = (stored ?? {}) as Record<string, unknown>
  return Object.fromEntries(
    Object.entries(draftOf()).flatMap(([name, empty]) => {
      const value = typeof held[name] === 'number' ? String(held[name]) : held[name]
      return typeof value === typeof empty && value !== empty ? [[name, value]] : []
    }),
  )
}
