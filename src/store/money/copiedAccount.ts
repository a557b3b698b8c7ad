/** A shorter text may also be part of a reference. */
const LEAST = 7

export const COPIED_ACCOUNT =
  'Copiaste los datos de la cuenta. Copia la referencia que te dio tu banco.'

/**
 * Whether a copied text belongs to the account that is paid. A buyer who presses "Pegar" too early would send
 * it as the payment's reference, and the store couldn't find the payment.
 */
export const isOfAccount = (copied: string, account: string | undefined): boolean =>
  copied.length >= LEAST && (account?.includes(copied) ?? false)
