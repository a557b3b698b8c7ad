/*
 * Checks the two views of a subscription side by side, the figure for the next billing and the
 * title of the warning, so that they agree on the same input.
 */
import { expect, test } from 'vitest'
import { nextBillingOf, subscriptionAlertOf } from './billing'

// Covers both sides of the seven-day limit, a number sent as text, the due day itself, an overdue
// one and a missing one. An undefined title means that no warning is given.
test.each([
  [{ status: 'active', daysUntilDue: 8 }, '8d', undefined],
  [{ status: 'active', daysUntilDue: 7 }, '7d', 'Suscripción vence en 7 días'],
  [{ status: 'active', daysUntilDue: '7' }, '7d', 'Suscripción vence en 7 días'],
  [{ status: 'active', daysUntilDue: 0 }, 'Hoy', 'Suscripción vence en 0 días'],
  [{ status: 'active', daysUntilDue: -1 }, '1d vencido', 'Suscripción vencida hace 1 día'],
  [{ status: 'active', daysUntilDue: null }, '—', undefined],
  [
    { status: 'grace_period', daysUntilDue: -4, daysInGrace: 1 },
    '4d vencido',
    'Período de gracia: 1 día restante',
  ],
  [{ status: 'inactive' }, '—', 'Tienda desactivada'],
] as const)('%o', (subscription, figure, warning) => {
  expect(nextBillingOf(subscription).value).toBe(figure)
  expect(subscriptionAlertOf(subscription)?.title).toBe(warning)
})
