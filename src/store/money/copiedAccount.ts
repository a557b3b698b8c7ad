/** Shorter, it may be a reference's own digits. */
const LEAST = 7

export const COPIED_ACCOUNT =
  'Copiaste los datos de la cuenta. Copia la referencia que te dio tu banco.'

/**
 * Whether a copied text is of the account that is paid: who presses "Pegar" before they have copied their
 * reference would send it as one, and nobody could find their money.
 */
export const isOfAccount = (copied: string, account: string | undefined): boolean =>
  copied.length >= LEAST && (account?.includes(copied) ?? false)
