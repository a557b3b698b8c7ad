import { backendNow } from '@/core/dates/backendClock'
import { formatDate, formatTime } from '@/core/format'
import { paths, storeSection } from '@/core/links/paths'
import { sitePath } from '@/core/links/sitePaths'
import { toNumber } from '@/core/numbers'
import type { InboxMessage } from '../records'
import { kindOf } from './kinds'

export const INBOX_CATEGORIES = {
  all: { label: 'Todos', sign: '📬' },
  system: { label: 'Sistema', sign: '🛠️' },
  transport: { label: 'Transporte', sign: '🚚' },
  commerce: { label: 'Tiendas', sign: '🏪' },
  games: { label: 'Juegos', sign: '🎮' },
} as const
export type InboxTab = keyof typeof INBOX_CATEGORIES

const TABS = Object.keys(INBOX_CATEGORIES) as InboxTab[]

export const messagesIn = (tab: InboxTab, messages: InboxMessage[]): InboxMessage[] =>
  tab === 'all' ? messages : messages.filter(({ category }) => category === tab)

/**
 * The tabs with messages, and for drivers always the one of requests. Until the messages are read,
 * no tab has a count: "(0)" would say that there are none.
 */
export function inboxTabs(messages: InboxMessage[] | undefined, isDriver: boolean) {
  return TABS.map((value) => ({ value, count: messagesIn(value, messages ?? []).length }))
    .filter(
      ({ value, count }) => value === 'all' || count > 0 || (value === 'transport' && isDriver),
    )
    .map(({ value, count }) => {
      const { label, sign } = INBOX_CATEGORIES[value]
      return { value, label: messages ? `${sign} ${label} (${count})` : `${sign} ${label}` }
    })
}

/** The label and sign of a message's category; an unknown one counts as the system's. */
export function categoryOf({ category }: InboxMessage) {
  const known = TABS.find((tab) => tab !== 'all' && tab === category)
  return INBOX_CATEGORIES[known ?? 'system']
}

/** The page that a message is about: its raffle, order or ride, or the one that its `url` names. */
export function pathOf({ metadata }: InboxMessage): string | null {
  const { raffleCode, store_slug, invoice_number, request_id, url } = metadata ?? {}
  if (raffleCode) return paths.raffle(raffleCode)
  if (store_slug && invoice_number)
    return `${paths.invoice(store_slug, invoice_number)}?from=orders`
  if (request_id) return paths.transportRequest(request_id)
  const path = sitePath(url)
  const store = path && invoice_number && storeSection(path)
  // The order desk may list twenty others, so it gets the order's number.
  return store ? paths.deskOrder(store.slug, invoice_number) : path
}

export const transportSign = (message: InboxMessage): string =>
  kindOf(message).toLowerCase().includes('ride') || message.metadata?.kind?.toLowerCase() === 'ride'
    ? '🚗'
    : '📦'

const KIND_LABELS: Partial<Record<string, string>> = {
  ride_request: 'Solicitud de viaje',
  delivery_request: 'Solicitud de delivery',
  delivery_accepted: 'Delivery aceptado',
  ride_accepted: 'Viaje aceptado',
}

export function kindLabel(message: InboxMessage): string {
  const kind = kindOf(message)
  const label = KIND_LABELS[kind.toLowerCase()] ?? kind.replaceAll('_', ' ')
  return message.category === 'transport' ? `${transportSign(message)} ${label}` : label
}

/** "09:05" for the last 24 hours, then "Ayer", "Hace 3 días", and after a week the date. */
export function messageAge(createdAt: string, now = backendNow()): string {
  const days = Math.max(0, Math.floor((now - Date.parse(createdAt)) / 86_400_000))
  if (days === 0) return formatTime(createdAt)
  if (days === 1) return 'Ayer'
  return days < 7 ? `Hace ${days} días` : formatDate(createdAt)
}

const prize = new Intl.NumberFormat('es-VE', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  trailingZeroDisplay: 'stripIfInteger',
  useGrouping: 'always',
})
/** "1.250" or "12,50", for a gift or a prize: decimals show only where there are any. */
export const formatPrize = (amount: unknown): string => prize.format(toNumber(amount))

interface Gift {
  coins_amount?: unknown
  fires_amount?: unknown
}
export const giftText = ({ coins_amount, fires_amount }: Gift): string =>
  `+${formatPrize(coins_amount)}🪙 +${formatPrize(fires_amount)}🔥`

const CURRENCY_SIGNS: Partial<Record<string, string>> = { fires: '🔥', coins: '🪙' }

/** The facts beside a message's text: the result of a raffle, or the value of a welcome gift. */
export function messageFacts({ metadata }: InboxMessage): string[] {
  if (!metadata) return []
  const { raffleCode, winningNumber, prizeAmount, currency = '', type } = metadata
  const isWelcome = type === 'welcome_event' || type === 'welcome_event_notification'
  return [
    raffleCode && `Rifa: #${raffleCode}`,
    winningNumber && `Número ganador: ${winningNumber}`,
    prizeAmount !== undefined &&
      prizeAmount !== null &&
      `Premio: ${formatPrize(prizeAmount)} ${CURRENCY_SIGNS[currency] ?? ''}`.trim(),
    isWelcome &&
      `🎁 ${formatPrize(metadata.coins_amount)}🪙  ${formatPrize(metadata.fires_amount)}🔥`,
  ].filter((fact): fact is string => Boolean(fact))
}
