/*
 * Pure rules on a store's wallet, shared by its forms and lists: what owners may take out, why an
 * amount is refused, and how a movement is named. Sums are compared in whole cents, which avoids
 * rounding errors between decimals.
 */
import { formatAmount } from '@/core/format'
import { toCents } from '@/core/numbers'
import type { StoreWallet, StoreWalletTransaction } from '@/store/money/storeWallet'

export const owesCommission = ({ store }: StoreWallet): boolean =>
  toCents(store?.fires_commission_payable) > 0

/**
 * In Fuegos, never below zero. A balance of 100 with 10 of commission and 25 owed to drivers
 * leaves 65; debts above the balance leave 0.
 */
export const availableToOwners = ({ store }: StoreWallet): number =>
  Math.max(
    toCents(store?.fires_wallet_balance) -
      toCents(store?.fires_commission_payable) -
      toCents(store?.fires_payable_drivers),
    0,
  ) / 100

export function withdrawalAmountError(wallet: StoreWallet, amount: string): string | null {
  if (toCents(amount) <= 0) return 'Ingresa un monto válido en Fuegos'
  const available = availableToOwners(wallet)
  // Taking out exactly what is available is allowed.
  if (toCents(amount) <= toCents(available)) return null
  const { fires_commission_payable: commission, fires_payable_drivers: fares } = wallet.store ?? {}
  // Commission is always named in the message, driver fares only when some are owed;
  // `filter(Boolean)` drops the `false`.
  const pending = [
    `comisión pendiente: ${formatAmount(commission)}`,
    toCents(fares) > 0 && `entregas por pagar: ${formatAmount(fares)}`,
  ]
  return `Saldo insuficiente. Disponible para retirar: ${formatAmount(available)} (${pending.filter(Boolean).join(', ')})`
}

export const isOwnerWithdrawal = ({ type }: StoreWalletTransaction): boolean =>
  type === 'withdraw_to_owner' || type === 'owner_withdraw'

const LABELS: Record<string, string> = {
  order_sale: 'Venta en tienda',
  pos_change_to_fires: 'Cambio a Fuegos',
  withdraw_to_owner: 'Retiro a dueño',
  owner_withdraw: 'Retiro a dueño',
  owner_deposit: 'Recarga desde dueño',
}

/**
 * The movement's own description wins, then the label of its type. A type without a label is shown
 * as it came.
 */
export const movementLabel = ({ metadata, type }: StoreWalletTransaction): string =>
  metadata?.description || (type && (LABELS[type] ?? type)) || 'Movimiento'
