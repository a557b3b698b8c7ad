import { useHead } from '@unhead/react'
import type { HeadValues } from './headValues'

const NAME = 'TARVOQOR'

/**
 * Writes a page's tags into its head. They take the place of those of the page before, and of the
 * ones in index.html, which stay there for link previews that run no script.
 */
export function SeoHead(values: HeadValues) {
  const { description, image, url, canonical, noindex, keywords } = values
  const title = values.title.includes(NAME) ? values.title : `${values.title} | ${NAME}`
  useHead({
    title,
    meta: [
      { name: 'description', content: description },
      ...(keywords ? [{ name: 'keywords', content: keywords }] : []),
      ...(noindex ? [{ name: 'robots', content: 'noindex, nofollow' }] : []),
      { property: 'og:type', content: 'website' },
      { property: 'og:url', content: url },
      { property: 'og:title', content: title },
      { property: 'og:description', content: description },
      { property: 'og:image', content: image },
      { property: 'og:site_name', content: NAME },
      { property: 'og:locale', content: 'es_VE' },
      { name: 'twitter:card', content: 'summary_large_image' },
      { name: 'twitter:url', content: url },
      { name: 'twitter:title', content: title },
      { name: 'twitter:description', content: description },
      { name: 'twitter:image', content: image },
    ],
    link: [{ rel: 'canonical', href: canonical }],
    script: [
      {
        key: 'website',
        type: 'application/ld+json',
        textContent: JSON.stringify({
          '@context': 'https://schema.org',
          '@type': 'WebSite',
          name: title,
          description,
          url: canonical,
          image,
        }),
      },
    ],
  })
  return null
}
