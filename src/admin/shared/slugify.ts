/**
 * The word for a name in an address. Accented letters count as gaps: the slugs in use were made so,
 * and printed links hold them.
 */
export const slugify = (value: string | null | undefined): string =>
  (value ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')

/** An address has gone out in messages and on posters, which nobody can correct. */
export const slugHint = (before: string | null | undefined, now: string) =>
  before && now !== before && 'Los enlaces y códigos QR de antes dejarán de abrir esta página.'
