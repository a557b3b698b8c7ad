/** A name as a word for addresses. Accented letters become gaps, as in all slugs that are in use. */
export const slugify = (value: string | null | undefined): string =>
  (value ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')

/** Warns before a slug changes, as links and printed codes with the old one stop working. */
export const slugHint = (before: string | null | undefined, now: string) =>
  before && now !== before && 'Los enlaces y códigos QR de antes dejarán de abrir esta página.'
