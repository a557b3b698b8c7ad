import type { Coordinates } from '@/core/places/coordinates'
import { backendDate } from './dates/backendClock'
import { toCents, toNumber } from './numbers'

const amount = new Intl.NumberFormat('es-VE', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: 'always',
})
const short = new Intl.NumberFormat('es-VE', { maximumFractionDigits: 2, useGrouping: 'always' })
const whole = new Intl.NumberFormat('es-VE', { maximumFractionDigits: 0, useGrouping: 'always' })

/** "1.250,00": the form of every amount on screen. It is rounded as in sums and files. */
export const formatAmount = (value: unknown): string => amount.format(toCents(value) / 100)
/** "0,0120", for a unit cost or a factor, where cents are too coarse. */
export const formatDecimals = (value: unknown, decimals: number): string =>
  toNumber(value).toLocaleString('es-VE', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  })
/** "1.250", "7,5", for a stake or a pot: cents show only where there are any. */
export const formatShortAmount = (value: unknown): string => short.format(toNumber(value))
export const formatCount = (value: unknown): string => whole.format(toNumber(value))
/** "96%" for 0.96. */
export const formatPercent = (fraction: unknown): string =>
  `${formatCount(Math.round(toNumber(fraction) * 100) || 0)}%`
export const formatBs = (value: unknown): string => `Bs ${formatAmount(value)}`
export const formatUsd = (value: unknown): string => {
  const number = toNumber(value)
  return `${number < 0 ? '-' : ''}$${formatAmount(Math.abs(number))}`
}
export const formatFires = (value: unknown): string => `${formatAmount(value)} 🔥`
export const formatCoins = (value: unknown): string => `${formatAmount(value)} 🪙`

/** The word that fits a count: `wordFor(1, 'queda', 'quedan')`. Without `many`, an "s" is added. */
export const wordFor = (count: unknown, one: string, many = `${one}s`): string =>
  Math.abs(toNumber(count)) === 1 ? one : many
/** "1 producto", "1.250 productos"; `countOf(2, 'orden', 'órdenes')` where an "s" isn't enough. */
export const countOf = (count: unknown, one: string, many?: string): string =>
  `${formatCount(count)} ${wordFor(count, one, many)}`

/** "María (@maria)"; old records may lack either part. */
export const withAside = (text: Worded, aside: Worded): string =>
  [text, aside && `(${aside})`].filter(Boolean).join(' ')
/** "@maria", or nothing. */
export const atName = (name: string | null | undefined): string => (name ? `@${name}` : '')

export const capitalized = (text: string | null | undefined) =>
  text ? text.charAt(0).toUpperCase() + text.slice(1) : ''

type Worded = string | number | null | undefined
type DateValue = string | number | Date | null | undefined

/** A moment as a `Date`. "2026-12-26" alone is a day here, not midnight in Greenwich. */
export function toDate(value: DateValue): Date | null {
  if (value === null || value === undefined || value === '') return null
  const plainDay = typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value)
  const date = new Date(plainDay ? `${value}T00:00:00` : value)
  return Number.isNaN(date.getTime()) ? null : date
}

const formatter = (options: Intl.DateTimeFormatOptions) => {
  // Made at its first use: a formatter is slow on a cheap phone, and most pages show no date.
  let format: Intl.DateTimeFormat | undefined
  return (value: DateValue): string => {
    const date = toDate(value)
    if (!date) return ''
    format ??= new Intl.DateTimeFormat('es-VE', options)
    return format.format(date)
  }
}

/** "26/12/2026" */
export const formatDate = formatter({ day: '2-digit', month: '2-digit', year: 'numeric' })
/** "09:05", on a 24-hour clock */
export const formatTime = formatter({ hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })

/** "26/12/2026, 09:05", for what is printed or kept: "Hoy" would soon be wrong there. */
export const formatMoment = (value: DateValue): string =>
  toDate(value) ? `${formatDate(value)}, ${formatTime(value)}` : '-'

/** "Hoy", "Ayer", "24/12"; with the year when it isn't this one. */
export function formatDay(value: DateValue, now = backendDate()): string {
  const date = toDate(value)
  if (!date) return ''
  const days = Math.round(
    (new Date(now).setHours(0, 0, 0, 0) - new Date(date).setHours(0, 0, 0, 0)) / 86_400_000,
  )
  if (days === 0) return 'Hoy'
  const sameYear = date.getFullYear() === now.getFullYear()
  return days === 1 ? 'Ayer' : formatDate(date).slice(0, sameYear ? 5 : undefined)
}

/** "Hoy, 10:42", "Ayer, 18:05", "24/12, 21:30", "24/12/2025, 21:30". */
export const formatDateTime = (value: DateValue, now?: Date): string =>
  toDate(value) ? `${formatDay(value, now)}, ${formatTime(value)}` : ''

/** "10:42", or "ayer, 18:05" when it isn't today. For what has mostly begun a few hours ago. */
export const formatSince = (value: DateValue, now?: Date): string =>
  formatDay(value, now) === 'Hoy' ? formatTime(value) : formatDateTime(value, now).toLowerCase()

/** "0000012": the form of every invoice number on screen. */
export function formatInvoiceNumber(value: number | string | null | undefined): string {
  if (value === null || value === undefined) return '-'
  const number = typeof value === 'string' ? Number.parseInt(value, 10) : value
  return Number.isFinite(number) ? String(number).padStart(7, '0') : String(value)
}

/** A field that is a text in older records and a record in newer ones, such as a destination. */
export function displayText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (typeof value === 'string') return value
  const { address, label, name, coords } = value as Record<string, string | undefined> & {
    coords?: Coordinates | null
  }
  const place = coords && `${coords.lat}, ${coords.lng}`
  return address || label || name || place || JSON.stringify(value)
}
