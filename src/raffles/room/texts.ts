/*
 * Builds the Spanish texts and links of a raffle's room, which the share menu and the board
 * picture use. Apart from the clock and the site's address, the results depend only on the
 * arguments.
 */
import { clockNote, storeClock } from '@/core/dates/venezuela'
import { countOf, toDate } from '@/core/format'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import type { Raffle } from '../records'

/** For example "Hace 3 días". A time in the future is "Hace un momento". */
export function formatRelativeTime(time: string | number, now = Date.now()): string {
  // Each unit is cut down from the one before, so 119 minutes count as 1 hour. An unreadable time
  // gives NaN, fails every comparison below and ends as "Hace un momento".
  const minutes = Math.trunc((now - new Date(time).getTime()) / 60_000)
  const hours = Math.trunc(minutes / 60)
  const days = Math.trunc(hours / 24)
  if (days >= 365) return new Date(time).toLocaleDateString('es-ES')
  // A month is taken as 30 days: 59 days give 1 month, 364 give 12.
  if (days >= 30) return `Hace ${countOf(Math.trunc(days / 30), 'mes', 'meses')}`
  if (days >= 7) return `Hace ${countOf(Math.trunc(days / 7), 'semana')}`
  if (days >= 1) return days === 1 ? 'Ayer' : `Hace ${days} días`
  if (hours >= 1) return `Hace ${countOf(hours, 'hora')}`
  return minutes >= 1 ? `Hace ${countOf(minutes, 'minuto')}` : 'Hace un momento'
}

/** For example "2d 03:04:05". */
export function formatTimeToDraw(ms: number): string {
  // Written as a negation so that NaN lands here too; toISOString would throw on it.
  if (!(ms > 0)) return '¡En cualquier momento!'
  const days = Math.floor(ms / 86_400_000)
  // The ISO text is in UTC, so its clock part is exactly what remains after whole days: 97,445,000
  // ms give "1d 03:04:05".
  const clock = new Date(ms).toISOString().slice(11, 19)
  return days > 0 ? `${days}d ${clock}` : clock
}

/** The hour is Venezuela's, also for a host abroad, who shares this text in the board's picture. */
export function drawModeLabel({ drawMode, scheduledDrawAt }: Raffle): string {
  if (drawMode === 'automatic') return 'Automático (al vender el último número)'
  if (drawMode === 'manual') return 'Manual (el anfitrión decide cuándo sortear)'
  // A mode unknown here is shown as it came, and an empty one as undefined.
  if (drawMode !== 'scheduled') return drawMode || 'No definido'
  const time = toDate(storeClock(scheduledDrawAt))
  return time
    ? `Programado: ${time.toLocaleString('es-VE', { dateStyle: 'short', timeStyle: 'short' })}${clockNote()}`
    : 'Programado (fecha por definir)'
}

export const countsLine = (counts: { sold: number; reserved: number; available: number }) =>
  `Vendidos: ${counts.sold} • Reservados: ${counts.reserved} • Disponibles: ${counts.available}`

/** The public site's address, or this one's when none is set. */
const sharedOrigin = () => publicOrigin() || window.location.origin
export const publicLinkOf = (code: string) => sharedOrigin() + paths.publicRaffle(code)
export const roomLinkOf = (code: string) => sharedOrigin() + paths.raffle(code)

/**
 * Ends with "Únete aquí:" and no link, because ShareMenu adds the link after it or sends it
 * separately.
 */
export const shareTextOf = ({ name, prizeMeta }: Raffle, available: number) =>
  [
    `¡Participa en la rifa "${name}"! 🎉`,
    '',
    `Premio: ${prizeMeta?.prizeDescription || 'Increíble premio'}`,
    `Números disponibles: ${available}`,
    '',
    'Únete aquí:',
  ].join('\n')

/**
 * Each run of other characters becomes one hyphen, accented letters included: "Año Nuevo" gives
 * "a-o-nuevo-tablero.jpg".
 */
export const boardFileName = (name: string) =>
  `${(name || 'rifa').toLowerCase().replaceAll(/[^a-z0-9]+/g, '-')}-tablero.jpg`
