import { ExternalLink } from 'lucide-react'

/** A link to the map service in a new tab. Without an address nothing is shown. */
export const OutwardLink = ({ href, children }: { href: string | null; children: string }) =>
  href && (
    <a
      href={href}
      target="_blank"
      rel="noreferrer"
      className="inline-flex min-h-11 items-center gap-1.5 text-note whitespace-nowrap text-soft hover:text-ink"
    >
      {children}
      <ExternalLink className="size-4" />
    </a>
  )
