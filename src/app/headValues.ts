import { PUBLIC_WEB_ORIGIN, SITE_SLOGAN } from '@/core/settings'

/** What a page tells search engines and link previews. */
export interface HeadValues {
  title: string
  description: string
  /** The picture of the social card. */
  image: string
  /** The page's address with its query. */
  url: string
  /** The page's address without its query. */
  canonical: string
  noindex: boolean
  /** Phrases, separated by commas. */
  keywords: string
}

const SEO_DEFAULTS: HeadValues = {
  title: `TARVOQOR - ${SITE_SLOGAN}`,
  description:
    'La plataforma de negocios digital más completa de Venezuela. Super app con tiendas, delivery, bingo, rifas, economía dual y asistente IA.',
  image: `${PUBLIC_WEB_ORIGIN}/logo_og.png`,
  url: `${PUBLIC_WEB_ORIGIN}/`,
  canonical: `${PUBLIC_WEB_ORIGIN}/`,
  keywords:
    'TarvoQOR, super app Venezuela, tiendas online Venezuela, bingo online, rifas Venezuela, delivery Venezuela, Fires, Coins, economía digital, marketplace Venezuela',
  noindex: false,
}

/** The values that all pages share. Their addresses are always the public site's. */
export function commonHeadValues(pathname: string, search = ''): HeadValues {
  const canonical = PUBLIC_WEB_ORIGIN + pathname
  return { ...SEO_DEFAULTS, canonical, url: canonical + search }
}
