import type { Tone } from '@/ui/Badge'
import type { TransportKind, TransportRequest, TransportStatus } from './records'

type Labels = Partial<Record<string, string>>

/** The board says "En camino" once an order is collected, the passenger's tracker at the acceptance. */
const ON_THE_BOARD: Labels = {
  open: 'Abierta',
  accepted: 'Aceptada',
  arrived_at_store: 'En tienda',
  picked_up: 'En camino',
  delivered_pending: 'Entregada (pendiente)',
  completed: 'Completada',
  cancelled: 'Cancelada',
} satisfies Record<TransportStatus, string>

const IN_THE_TRACKER: Labels = {
  open: 'Abierta',
  accepted: 'En camino',
  delivered_pending: 'Llegada (pendiente)',
  completed: 'Completada',
  cancelled: 'Cancelada',
}

export const trackerStatusLabel = (status: string | undefined): string =>
  IN_THE_TRACKER[status ?? ''] ?? (status || 'N/D')

export const boardStatusLabel = (status: string, kind: TransportKind): string =>
  kind === 'ride' && status === 'delivered_pending'
    ? trackerStatusLabel(status)
    : (ON_THE_BOARD[status] ?? status)

export const isOver = (status: string): boolean => status === 'completed' || status === 'cancelled'

/** A ride has a chat from the moment a driver takes it until it ends. */
export const hasRideChat = ({ kind, status }: TransportRequest): boolean =>
  kind === 'ride' && status !== 'open' && !isOver(status)

const TONES: Partial<Record<string, Tone>> = {
  open: 'accent',
  accepted: 'good',
  arrived_at_store: 'special',
  picked_up: 'good',
  delivered_pending: 'warning',
  cancelled: 'bad',
}

export const statusTone = (status: string): Tone => TONES[status] ?? 'neutral'
