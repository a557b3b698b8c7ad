/*
 * Passes each address through `safeHref` and draws a link for those that come back.
 */
import { ExternalLink } from 'lucide-react'
import { safeHref } from '@/core/links/sitePaths'
import type { Product } from '@/store/records'

/** Links to more about a product. Addresses that aren't web pages are left out. */
export function ProductLinks({ links }: { links: NonNullable<Product['links']> }) {
  // `flatMap` filters and maps in one go: an empty array drops the link. The checked `href` is
  // what reaches the page, not the raw `url`.
  const pages = links.flatMap(({ url, title }) => {
    const href = safeHref(url)
    return href ? [{ href, title: title || 'Ver enlace' }] : []
  })
  // If no link is left, the heading goes, too.
  return (
    pages.length > 0 && (
      <section>
        <h3 className="font-semibold">Links adicionales</h3>
        {pages.map(({ href, title }) => (
          <a
            key={href}
            href={href}
            target="_blank"
            rel="noopener noreferrer"
            className="flex min-h-11 items-center gap-2 font-semibold wrap-anywhere text-accent hover:underline"
          >
            <ExternalLink className="size-4 shrink-0" />
            {title}
          </a>
        ))}
      </section>
    )
  )
}
