/*
 * Turns a subscription's state and its days until the due date into a warning and a figure with a
 * note. Both exported functions are pure and read the days in the same way, and they share one
 * limit, so the figure changes colour on the day the warning for an active subscription begins.
 */
import { countOf, wordFor } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { StoreSubscriptionStatus } from '@/store/money/storeWallet'

const WARNING_DAYS = 7

/** A warning about the subscription for its owner; null if there is none. */
export function subscriptionAlertOf({
  status,
  daysUntilDue,
  daysInGrace,
}: StoreSubscriptionStatus) {
  // The null fallback keeps missing days apart from 0, which means due today.
  const days = toNumber(daysUntilDue, null)
  // This state and the grace period are settled before the days are looked at, so they warn even
  // if the days are missing.
  if (status === 'inactive') {
    return {
      colour: 'text-bad',
      title: 'Tienda desactivada',
      text: 'Tu tienda está inactiva. No aparece en búsquedas ni recibe órdenes. Solo tú puedes acceder al dashboard para pagar la suscripción y reactivarla.',
      action: 'Pagar suscripción',
    }
  }
  if (status === 'grace_period') {
    return {
      colour: 'text-fire',
      title: `Período de gracia: ${countOf(daysInGrace, 'día')} ${wordFor(daysInGrace, 'restante')}`,
      text: 'Tu suscripción venció. Paga ahora para evitar la desactivación automática.',
      action: 'Pagar suscripción',
    }
  }
  // Only an active subscription gets this far: 8 days give no warning, 7 give "vence en 7 días"
  // and -1 gives "vencida hace 1 día".
  if (status !== 'active' || days === null || days > WARNING_DAYS) return null
  return {
    colour: 'text-coin',
    title:
      days < 0
        ? `Suscripción vencida hace ${countOf(-days, 'día')}`
        : `Suscripción vence en ${countOf(days, 'día')}`,
    text: 'Paga desde tu billetera para mantener tu tienda activa sin interrupciones.',
    action: 'Ver detalles y pagar',
  }
}

function standingOf({ status, daysUntilDue }: StoreSubscriptionStatus): string {
  if (status === 'active' && toNumber(daysUntilDue) > 0) return 'Tu suscripción está al día.'
  if (status === 'grace_period') return 'Período de gracia activo.'
  return status === 'inactive' ? 'Suscripción vencida.' : `Estado: ${status || 'N/A'}`
}

export function nextBillingOf(subscription: StoreSubscriptionStatus) {
  const days = toNumber(subscription.daysUntilDue, null)
  const note = standingOf(subscription)
  if (days === null) return { value: '—', colour: 'text-good', note }
  // Days past due are negative, so the sign is turned for display: -4 becomes "4d vencido", while
  // 0 becomes "Hoy".
  if (days <= 0) return { value: days ? `${-days}d vencido` : 'Hoy', colour: 'text-bad', note }
  return { value: `${days}d`, colour: days <= WARNING_DAYS ? 'text-coin' : 'text-good', note }
}
