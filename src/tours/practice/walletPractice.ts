import { WITHDRAW_FEE_RATE, WITHDRAW_MIN_FIRES } from '@/wallet/withdrawalTerms'
import type { WalletPhase } from '../records'

/** Fixed rates for the practice, which never reads the real ones. */
const FIRES_PER_USD = 100
const BS_PER_USD = 40

export interface WalletPracticeForm {
  method: 'bs' | 'usdt'
  amount: string
  reference: string
  /** The hash of a purchase, or the wallet that a withdrawal is paid to. */
  hash: string
  cedula: string
  phone: string
  bank: string
}

export const EMPTY_FORM: WalletPracticeForm = {
  method: 'bs',
  amount: '',
  reference: '',
  hash: '',
  cedula: '',
  phone: '',
  bank: '',
}

export function figuresOf(phase: WalletPhase, { method, amount: typed }: WalletPracticeForm) {
  const amount = Number(typed) || 0
  const fee = phase === 'redeem' ? amount * WITHDRAW_FEE_RATE : 0
  const usd = amount / FIRES_PER_USD
  return {
    amount,
    fee,
    total: amount + fee,
    usd,
    bs: usd * BS_PER_USD,
    /** The amount of a purchase in dollars is typed in dollars, any other in Fires. */
    fires: phase === 'buy' && method === 'usdt' ? amount * FIRES_PER_USD : amount,
  }
}

/** Why the request can't be sent yet, or null when it can. */
export function refusalOf(phase: WalletPhase, form: WalletPracticeForm): string | null {
  const { amount } = figuresOf(phase, form)
  const isEmpty = (field: 'reference' | 'hash' | 'cedula' | 'phone' | 'bank') =>
    form[field].trim() === ''
  const account = form.method === 'bs' ? 'bank' : 'hash'
  if (amount <= 0) return 'Ingresa un monto valido'
  if (phase === 'buy') {
    if (form.method === 'bs' && isEmpty('reference')) return 'Ingresa la referencia bancaria'
    if (form.method === 'usdt' && isEmpty('hash')) return 'Ingresa el hash de la transaccion'
    return null
  }
  if (amount < WITHDRAW_MIN_FIRES) return 'El retiro minimo es 100 fuegos'
  return isEmpty('cedula') || isEmpty('phone') || isEmpty(account)
    ? 'Completa todos los datos bancarios'
    : null
}
