import { countOf, formatAmount, wordFor } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'

export const WALLET_ADDRESS_LENGTH = 36
export const TRANSFER_FEE_RATE = 0.05
const SMALLEST_AMOUNT = 1
const LARGEST_AMOUNT = 10_000

export interface TransferForm {
  to_wallet_id: string
  /** As typed, with a decimal point. */
  amount: string
}

/** Some accounts are reached by a number in place of a wallet address. */
const isNumericId = (destination: string) => /^\d+$/.test(destination)

export const isWholeDestination = (destination: string): boolean =>
  isNumericId(destination) || destination.length === WALLET_ADDRESS_LENGTH

export interface TransferCost {
  fee: number
  feeLabel: string
  total: number
}

/** What a transfer costs its sender. There is no fee for transfers to stores. */
export function transferCost(amount: string, isToStore: boolean): TransferCost {
  const rate = isToStore ? 0 : TRANSFER_FEE_RATE
  const cents = toCents(amount)
  const fee = Math.round(cents * rate)
  return {
    fee: fee / 100,
    feeLabel: `Comisión (${rate * 100}%${isToStore ? ' - tienda' : ''}):`,
    total: (cents + fee) / 100,
  }
}

export function destinationError(destination: string): string | null {
  if (!destination) return 'Dirección de billetera requerida'
  if (isWholeDestination(destination)) return null
  const missing = WALLET_ADDRESS_LENGTH - destination.length
  return `${wordFor(missing, 'Falta', 'Faltan')} ${countOf(missing, 'carácter', 'caracteres')} para completar la dirección`
}

/**
 * What is wrong with an amount; null if nothing is. Without a known balance, the back end
 * checks whether it is enough.
 */
export function transferAmountError(
  amount: string,
  total: number,
  balance: number | null,
): string | null {
  if (!amount) return 'Monto requerido'
  if (toNumber(amount) < SMALLEST_AMOUNT) return 'Mínimo 1 fuego'
  if (toNumber(amount) > LARGEST_AMOUNT) return 'Máximo 10,000 fuegos'
  if (balance !== null && toCents(total) > toCents(balance)) {
    return `Balance insuficiente (tienes ${formatAmount(balance)} fuegos)`
  }
  return null
}

/** The same text for two forms with the same transfer. */
export const transferIdentity = ({ to_wallet_id, amount }: TransferForm): string =>
  `${to_wallet_id} ${toCents(amount)}`
