import { isWebLink, placeNameFromMapLink } from '../mapLinks'
import type { TransportLocation } from '../records'

type Told = string | TransportLocation | null | undefined

const textOf = (told: Told) =>
  (typeof told === 'string' ? told : told?.label || told?.address || told?.link)?.trim()

/** A place in running text. For a map link, its name and the link are shown. */
export function LocationText({ text, fallback }: { text: Told; fallback?: Told }) {
  const shown = textOf(text) || textOf(fallback) || 'N/D'
  if (!isWebLink(shown)) return shown
  return (
    <>
      {placeNameFromMapLink(shown) ?? 'Ubicación'}{' '}
      <a href={shown} target="_blank" rel="noreferrer" className="text-note text-accent underline">
        Link
      </a>
    </>
  )
}
