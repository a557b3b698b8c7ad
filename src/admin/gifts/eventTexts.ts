import { formatCount } from '@/core/format'
import type { TargetSegment, WelcomeEvent } from '../giftRecords'

/** The events that set off a gift. */
export const EVENT_TYPES: Record<string, string> = {
  manual: 'Manual',
  first_login: 'Primer Ingreso',
  daily: 'Diario',
  weekly: 'Semanal',
  comeback: 'Regreso',
}

/** The kinds of receivers: `option` stands in forms, `name` in lists. */
export const SEGMENTS: Record<string, { option: string; name: string; hint?: string }> = {
  all: { option: 'Todos', name: 'Todos los usuarios' },
  first_time: { option: 'Primera Vez', name: 'Primera vez' },
  inactive: { option: 'Inactivos', name: 'Inactivos' },
  low_balance: { option: 'Saldo Bajo', name: 'Saldo bajo' },
  existing_users: {
    option: 'Solo Usuarios Existentes',
    name: 'Solo usuarios existentes',
    hint: 'ℹ️ Este evento solo llegará a usuarios registrados ANTES de ahora',
  },
  ruvo_referral: {
    option: 'Refe Ruvo',
    name: 'Refe Ruvo',
    hint: 'ℹ️ Solo usuarios que se registren entrando con un link de Ruvo.',
  },
}

export const eventTypeName = (type = ''): string =>
  // The console doesn't offer "monthly", but rules made elsewhere may have it.
  type === 'monthly' ? 'Mensual' : (EVENT_TYPES[type] ?? type)

export function segmentName(segment: TargetSegment | null | undefined): string {
  const { type, days = 7 } = segment ?? {}
  if (!type) return 'Todos'
  return type === 'inactive' ? `Inactivos (${days} días)` : (SEGMENTS[type]?.name ?? type)
}

/** "👥 12 / 500 claims"; without a limit, only the number of claims. */
export const claimsText = ({ total_claims, max_claims }: WelcomeEvent): string =>
  `👥 ${formatCount(total_claims)}${max_claims ? ` / ${formatCount(max_claims)}` : ''} claims`
