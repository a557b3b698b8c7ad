import { formatAmount, formatFires } from '@/core/format'
import { type FiatContext, firesPerUsdOf, operationalRateOf } from '@/core/money/fiat'
import { toAmountText, toNumber } from '@/core/numbers'
import { DEFAULT_USDT_TRON_WALLET } from '@/core/settings'
import { isSame } from '@/core/writes/useForm'
import type { FirePurchase, UsdtNetwork } from '../records'

export interface PurchaseForm {
  payment: 'bs' | 'crypto'
  network: UsdtNetwork
  /** The currency in which the amount of a payment in bolívares is typed. */
  input: 'fires' | 'bs'
  amount: string
  /** The rates of the first price that was shown: its buyer may have sent that amount. */
  pricedBy?: FiatContext
  bs_amount: string
  bank_reference: string
  usdt_amount: string
  tx_hash: string
}

type Fiat = FiatContext | undefined

/** What Fires cost in bolívares; null without a rate. */
export function priceInBs(fires: string, fiat: Fiat): number | null {
  const rate = operationalRateOf(fiat)
  return rate === null ? null : (toNumber(fires) / firesPerUsdOf(fiat)) * rate
}

/** The Fires that a payment in bolívares asks for: as typed, or converted to whole ones. */
export function firesAsked({ input, amount, bs_amount }: PurchaseForm, fiat: Fiat): string {
  if (input === 'fires') return amount
  const rate = operationalRateOf(fiat)
  if (!bs_amount || rate === null) return ''
  return String(Math.round((toNumber(bs_amount) / rate) * firesPerUsdOf(fiat)))
}

export const NO_RATE = 'No hay una tasa disponible ahora para convertir tus bolívares.'

/** Whether the amount is in bolívares and there is no rate to convert it. */
export const lacksRate = ({ input }: PurchaseForm, fiat: Fiat): boolean =>
  input === 'bs' && operationalRateOf(fiat) === null

/** Changes the currency of the amount, and converts it. */
export function changeInput(
  form: PurchaseForm,
  input: PurchaseForm['input'],
  fiat: Fiat,
): Partial<PurchaseForm> {
  const amount = firesAsked(form, fiat)
  if (input === 'fires') return { input, amount, pricedBy: undefined }
  const price = priceInBs(amount, fiat)
  return { input, bs_amount: price ? toAmountText(price) : '' }
}

/** The typed amount in the other currency, as a text. */
export function conversionHint(form: PurchaseForm, fiat: Fiat): string | null {
  const rate = operationalRateOf(fiat)
  const fires = firesAsked(form, fiat)
  if (form.input === 'bs') {
    if (rate === null || !form.bs_amount) {
      return 'El equivalente en fuegos se calcula con la tasa TarvoQOR vigente.'
    }
    if (toNumber(fires) === 0) return null
    return `Recibirás aproximadamente ${formatFires(fires)} (tasa: ${formatAmount(rate)} Bs/USD)`
  }
  const price = priceInBs(fires, fiat)
  if (price === null || !fires) {
    return 'El valor en Bs se calcula con la tasa TarvoQOR vigente al registrar tu solicitud.'
  }
  if (price === 0) return null
  return `Deposita: ${formatAmount(price)} Bs (1🔥 = ${formatAmount(price / toNumber(fires))} Bs)`
}

export const firesForUsdt = (usdt: string, fiat: Fiat): number =>
  toNumber(usdt) * firesPerUsdOf(fiat)

const isBscAddress = (address: string) => /^0x[0-9a-f]{40}$/i.test(address)

/**
 * The address for USDT on a network; null if the platform receives none there. Money that is
 * sent to an address of the other network is lost, so neither replaces the other.
 */
export function receivingAddress(
  network: UsdtNetwork,
  fiat: Fiat,
  defaultTronAddress = DEFAULT_USDT_TRON_WALLET,
): string | null {
  const { usdt_official_wallet, usdt_wallet_bsc } = fiat?.config ?? {}
  const isBsc = network === 'usdt_bsc'
  const candidates = isBsc
    ? [usdt_wallet_bsc, usdt_official_wallet]
    : [usdt_official_wallet, defaultTronAddress]
  return (
    candidates
      .map((address) => address?.trim() ?? '')
      .find((address) => address !== '' && isBscAddress(address) === isBsc) ?? null
  )
}

/** The transaction hash in a copied text. */
export function detectTxHash(text: string, network: UsdtNetwork): string | null {
  const hash = network === 'usdt_bsc' ? /0x[0-9a-f]{64}/i : /[0-9a-f]{64}/i
  return hash.exec(text)?.[0] ?? null
}

/** What the hash field keeps of a text. Of a block explorer's link, that is only the hash. */
export const hashOfTyped = (text: string, network: UsdtNetwork): string =>
  (text.includes('/') ? detectTxHash(text, network) : null) ?? text.trim()

const amountError = (amount: string, missing: string, invalid: string) =>
  !amount ? missing : toNumber(amount) > 0 ? null : invalid
const proofError = (proof: string, least: number, missing: string, short: string) =>
  !proof ? missing : proof.length < least ? short : null

/** What is wrong with the fields of the chosen payment. */
export function purchaseErrors(form: PurchaseForm, fiat: Fiat) {
  const { payment, bank_reference, usdt_amount, tx_hash } = form
  const ofBs = payment === 'bs' && {
    amount: lacksRate(form, fiat)
      ? NO_RATE
      : amountError(firesAsked(form, fiat), 'Cantidad requerida', 'Cantidad inválida'),
    bank_reference: proofError(
      bank_reference,
      4,
      'Referencia bancaria requerida',
      'Referencia muy corta',
    ),
  }
  const ofUsdt = payment === 'crypto' && {
    usdt_amount: amountError(usdt_amount, 'Monto USD requerido', 'Monto USD inválido'),
    tx_hash: proofError(tx_hash, 10, 'Hash de transacción requerido', 'Hash demasiado corto'),
  }
  return {
    amount: null,
    bank_reference: null,
    usdt_amount: null,
    tx_hash: null,
    ...ofBs,
    ...ofUsdt,
  }
}

export function purchaseBody(form: PurchaseForm, fiat: Fiat): FirePurchase {
  const { payment, network, bank_reference, usdt_amount, tx_hash } = form
  if (payment === 'bs') {
    return { payment_method: 'bs', amount: firesAsked(form, fiat), bank_reference }
  }
  return {
    payment_method: network,
    usdt_amount,
    tx_hash,
    network: network === 'usdt_bsc' ? 'BSC' : fiat?.config?.usdt_network || 'TRON',
  }
}

export const proofIn = (purchase: FirePurchase) =>
  purchase.payment_method === 'bs' ? purchase.bank_reference : purchase.tx_hash

/** Whether both are for the same payment, with a corrected amount. */
export const isMended = (before: FirePurchase, now: FirePurchase): boolean =>
  proofIn(before) === proofIn(now) && !isSame({ ...before, corrects: undefined }, now)
