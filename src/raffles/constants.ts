/*
 * Gathers the fixed limits, labels, colours and choices of raffles, so that forms and lists share
 * one set. It holds data only. The tables keyed by a status or mode type must cover each of its
 * values to compile, while the option lists may leave some out.
 */
import type { RaffleMode, RaffleSort, RaffleStatus } from './records'

/**
 * The timeout is in milliseconds, 300,000 being five minutes, and the commission is a fraction:
 * 0.05 is 5%. The const assertion makes the values read-only and keeps their literal types.
 */
export const RAFFLE_LIMITS = {
  MIN_NUMBERS: 10,
  DEFAULT_NUMBERS: 100,
  MAX_NUMBERS_NORMAL: 1000,
  MAX_NUMBERS_COMPANY: 10_000,
  MIN_PRICE_FIRES: 1,
  MAX_PRICE_FIRES: 10_000,
  MAX_NAME_LENGTH: 100,
  MAX_DESCRIPTION_LENGTH: 500,
  RESERVATION_TIMEOUT_MS: 300_000,
  /** In one purchase. */
  MAX_NUMBERS_PER_USER: 50,
  COMMISSION_RATE: 0.05,
} as const

/** Raffles convert dollars at this fixed rate, whatever the platform's is. */
export const RAFFLE_FIRES_PER_USD = 100

/**
 * A status added to RaffleStatus fails to compile until it has a label here, and a colour below.
 */
export const RAFFLE_STATUS_LABELS: Record<RaffleStatus, string> = {
  draft: 'Borrador - No publicada',
  pending: 'Pendiente - Esperando inicio',
  active: 'Activa - Compra disponible',
  finished: 'Finalizada - Sorteo completado',
  cancelled: 'Cancelada',
}

export const RAFFLE_STATUS_COLORS: Record<RaffleStatus, string> = {
  draft: '#6B7280',
  pending: '#F59E0B',
  active: '#10B981',
  finished: '#3B82F6',
  cancelled: '#EF4444',
}

export const RAFFLE_MODE_NAMES: Record<RaffleMode, string> = {
  fires: '🔥 Fuegos',
  coins: '🪙 Monedas',
  prize: '🎁 Premio',
}

/** What the writes say. */
export const RAFFLE_TEXTS = {
  ERRORS: {
    GENERIC: 'Ocurrió un error inesperado',
    NOT_FOUND: 'Rifa no encontrada',
    NUMBER_UNAVAILABLE: 'Este número ya no está disponible',
    PAYMENT_FAILED: 'Error al procesar el pago',
  },
  SUCCESS: {
    RAFFLE_CREATED: 'Rifa creada exitosamente',
    RAFFLE_UPDATED: 'Rifa actualizada',
    RAFFLE_CANCELLED: 'Rifa cancelada',
  },
} as const

/**
 * Ties each value to its union, so a misspelt one is a type error.
 */
type Options<Value> = { value: Value; label: string }[]

/**
 * STATUS offers neither drafts nor cancelled raffles, and the type doesn't complain: a new status
 * or mode has to be added here by hand.
 */
export const RAFFLE_FILTER_OPTIONS: {
  STATUS: Options<RaffleStatus>
  MODE: Options<RaffleMode>
  SORT_BY: Options<RaffleSort>
} = {
  STATUS: [
    { value: 'active', label: 'Activas' },
    { value: 'pending', label: 'Pendientes' },
    { value: 'finished', label: 'Finalizadas' },
  ],
  MODE: [
    { value: 'fires', label: 'Fuegos 🔥' },
    { value: 'coins', label: 'Monedas 🪙' },
    { value: 'prize', label: 'Premio 🎁' },
  ],
  SORT_BY: [
    { value: 'created', label: 'Más recientes' },
    { value: 'ending', label: 'Por finalizar' },
    { value: 'pot', label: 'Mayor pote' },
    { value: 'sold', label: 'Más vendidas' },
  ],
}

/** The colours of a company that has chosen none, and of a raffle without a company. */
export const BRAND_COLOURS = { primaryColor: '#8B5CF6', secondaryColor: '#06B6D4' }
