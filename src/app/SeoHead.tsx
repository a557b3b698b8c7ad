/*
 * Writes a page's title, meta tags, canonical link and structured data straight into the
 * document's head, and draws nothing. Existing tags are reused, so moving between screens
 * overwrites values and adds no second copy.
 */
import { useEffect } from 'react'
import type { HeadValues } from './headValues'

const NAME = 'TARVOQOR'

/** The tag with this attribute in the page's head. It is made if index.html doesn't have it. */
function tagOf(name: string, attribute: string, value: string): Element {
  // The value stands in quotes within the selector, so the colon in `og:title` or the slash in
  // `application/ld+json` needs no escape.
  const known = document.head.querySelector(`${name}[${attribute}="${value}"]`)
  if (known) return known
  const made = document.head.appendChild(document.createElement(name))
  made.setAttribute(attribute, value)
  return made
}

function writeMeta(key: 'name' | 'property', contents: Record<string, string | undefined>): void {
  for (const [name, content] of Object.entries(contents)) {
    const tag = tagOf('meta', key, name)
    // A missing text removes the tag, or the last page's would stay: `robots` must go when a
    // `noindex` page gives way to an ordinary one.
    if (content) tag.setAttribute('content', content)
    else tag.remove()
  }
}

function writeHead(values: HeadValues): void {
  const { description, image, url, canonical, noindex, keywords } = values
  // "Mercado" becomes "Mercado | TARVOQOR"; a title that already contains the name stays as it is.
  const title = values.title.includes(NAME) ? values.title : `${values.title} | ${NAME}`
  document.title = title
  writeMeta('name', {
    description,
    keywords,
    robots: noindex ? 'noindex, nofollow' : undefined,
    'twitter:card': 'summary_large_image',
    'twitter:url': url,
    'twitter:title': title,
    'twitter:description': description,
    'twitter:image': image,
  })
  writeMeta('property', {
    'og:type': 'website',
    'og:url': url,
    'og:title': title,
    'og:description': description,
    'og:image': image,
    'og:site_name': NAME,
    'og:locale': 'es_VE',
  })
  tagOf('link', 'rel', 'canonical').setAttribute('href', canonical)
  tagOf('script', 'type', 'application/ld+json').textContent = JSON.stringify({
    '@context': 'https://schema.org',
    '@type': 'WebSite',
    name: title,
    description,
    url: canonical,
    image,
  })
}

/**
 * Writes a page's tags into its head. The ones in index.html serve link previews, which run no
 * script.
 */
export function SeoHead(values: HeadValues) {
  useEffect(() => writeHead(values), [values])
  return null
}
