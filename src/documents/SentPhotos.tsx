import { resolveDocumentUrl } from './resolveDocumentUrl'

/**
 * Links to the photos that a buyer sent for printing. As links they don't load with a list of
 * orders.
 */
export function SentPhotos({ of: photos = [] }: { of: string[] | undefined }) {
  const addresses = [...new Set(photos)].flatMap((photo) => resolveDocumentUrl(photo) ?? [])
  return addresses.map((href, index) => (
    <a
      key={href}
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      className="relative mr-3 font-semibold text-accent after:absolute after:inset-x-0 after:-inset-y-2.5 hover:underline print:hidden"
    >
      🖼️ Ver foto{addresses.length > 1 && ` ${index + 1}`}
    </a>
  ))
}
