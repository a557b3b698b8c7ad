/*
 * Finds the title, description and other head values for the path of a public page. A path is
 * first looked up in the table of exact addresses, then tried against the patterns in their order.
 * What is found is laid over the common values, which supply each field that an entry leaves out.
 * A path that fits neither gets the common values alone, and so stays open to search engines.
 */
import { commonHeadValues, type HeadValues } from './headValues'

/**
 * An entry names only what differs from the common values. A field set to undefined would still
 * replace the common one, so leave it out instead.
 */
type Entry = Partial<HeadValues>

/**
 * Keys are written without a slash at the end, because the lookup removes it from the path: a key
 * '/login/' would be missed by both '/login' and '/login/'. Case counts as well. The home page has
 * no entry and takes the default title. Pages that are not to be indexed have to say so here,
 * since the default is `noindex: false`.
 */
const ROUTE_SEO: Record<string, Entry> = {
  '/landing': {
    title: 'TARVOQOR - La super app de Venezuela',
    description:
      'Descubre la plataforma de negocios digital más completa de Venezuela. Tiendas, delivery, juegos, economía dual y asistente IA en una sola app.',
    keywords:
      'TarvoQOR, super app Venezuela, plataforma negocios Venezuela, tiendas online, delivery Venezuela, bingo online, rifas, Fires, Coins, economía digital, asistente IA',
  },
  '/ruvo/info': {
    title: 'Ruvo - Delivery en Venezuela | TARVOQOR',
    description:
      'Solicita delivery y transporte en Venezuela con Ruvo, el servicio integrado de TARVOQOR.',
  },
  '/changelog': {
    title: 'Novedades y Actualizaciones | TARVOQOR',
    description: 'Descubre las últimas mejoras, funciones y novedades de TARVOQOR.',
  },
  '/mercadeo': {
    title: 'Mercadeo y Franquicias | TARVOQOR',
    description:
      'Oportunidades de negocio, mercadeo y franquicias dentro de la plataforma TARVOQOR.',
  },
  '/market': {
    title: 'Mercado TARVOQOR - Lugares y Franquicias',
    description:
      'Explora lugares, franquicias y servicios disponibles en el mercado de TarvoQOR Venezuela.',
  },
  '/stores': {
    title: 'Directorio de Tiendas — TarvoQOR Venezuela',
    description:
      'Descubre tiendas y negocios verificados dentro de TarvoQOR. Productos, servicios, delivery y más en la plataforma digital más completa de Venezuela.',
    keywords:
      'tiendas Venezuela, directorio tiendas online, negocios verificados Venezuela, marketplace Venezuela, comprar online Venezuela, TarvoQOR tiendas',
  },
  '/bingo-online': {
    title: 'Bingo Online Venezuela — TarvoQOR',
    description:
      'Juega bingo online con miles de usuarios en Venezuela. Salas activas 24/7 con premios en Fires y Coins. Modalidades 75 y 90 bolas.',
    keywords:
      'bingo, bingo online Venezuela, bingo en vivo, salas bingo 24/7, cartones bingo, premios bingo, jugar bingo Venezuela, TarvoQOR bingo, bingo gratis Venezuela, bingo en linea',
  },
  '/rifas': {
    title: 'Rifas Online en Venezuela — TarvoQOR',
    description:
      'Participa en rifas y sorteos exclusivos de TarvoQOR Venezuela. Compra números con Fires o Coins y reclama premios al instante.',
    keywords:
      'rifas online Venezuela, sorteos Venezuela, comprar números rifa, premios rifas, rifas en vivo, TarvoQOR rifas',
  },
  '/transparencia': {
    title: 'Transparencia — Economía TarvoQOR',
    description:
      'Consulta métricas públicas de la economía dual de TarvoQOR: circulación de Fires y Coins, usuarios activos, premios distribuidos y más.',
    keywords:
      'economía digital Venezuela, Fires Coins, transparencia plataforma, métricas públicas, economía dual, TarvoQOR transparencia',
  },
  '/faq': {
    title: 'Preguntas Frecuentes — TarvoQOR Venezuela',
    description:
      'Respuestas a las preguntas más comunes sobre TarvoQOR: tiendas, bingo, rifas, Fires, Coins, delivery, Bexo IA y más.',
    keywords:
      'qué es TarvoQOR, cómo jugar bingo Venezuela, cómo participar rifas, Fires Coins, super app Venezuela, FAQ TarvoQOR',
  },
  '/login': {
    title: 'Iniciar Sesión | TARVOQOR',
    description: 'Accede a tu cuenta TARVOQOR.',
    noindex: true,
  },
  '/registerqor23': {
    title: 'Registro | TARVOQOR',
    description: 'Crea tu cuenta en TARVOQOR.',
    noindex: true,
  },
  '/reset-password': {
    title: 'Restablecer Contraseña | TARVOQOR',
    description: 'Recupera el acceso a tu cuenta TARVOQOR.',
    noindex: true,
  },
}

/** For paths without an entry of their own. The first match counts. */
const PATTERNS: [path: RegExp, entry: Entry][] = [
  [
    /^\/raffles\/public\//,
    {
      title: 'Rifa en TARVOQOR',
      description: 'Participa en rifas y sorteos exclusivos de TARVOQOR Venezuela.',
    },
  ],
  [
    /^\/gift-link\//,
    { title: 'Regalo TARVOQOR', description: 'Reclama tu regalo especial en TARVOQOR.' },
  ],
  [
    /^\/market\/lugar\//,
    {
      title: 'Lugar en TARVOQOR',
      description: 'Descubre este lugar en el mercado de TARVOQOR Venezuela.',
    },
  ],
  [
    /^\/market\/franquicia\//,
    {
      title: 'Franquicia en TARVOQOR',
      description: 'Conoce esta franquicia disponible en el mercado de TARVOQOR Venezuela.',
    },
  ],
  [
    /^\/store\/[^/]*$/,
    {
      title: 'Tienda en TARVOQOR',
      description: 'Explora productos y servicios en esta tienda de TARVOQOR Venezuela.',
    },
  ],
  [
    /^\/store\/[^/]+\/invoice\//,
    {
      title: 'Factura | TARVOQOR',
      description: 'Consulta tu factura en TARVOQOR.',
      noindex: true,
    },
  ],
  [
    // Only after the slug: the dashboard of a store named "qr-express" is no payment page.
    /^\/store\/[^/]+\/qr/,
    {
      title: 'Pago QR | TARVOQOR',
      description: 'Realiza pagos rápidos con QR en TARVOQOR.',
      noindex: true,
    },
  ],
]

/** The head values of a public page. */
export function publicHeadValues(pathname: string, search = ''): HeadValues {
  // Removes one slash at the end, so '/login/' finds the entry of '/login'. For '/' nothing would
  // remain, hence the fallback.
  const key = pathname.replace(/\/$/, '') || '/'
  // The patterns get the path as it came, with its last slash, because some of them end in one:
  // '/gift-link/' fits only with it. This also means that '/store/abc/' is no store page here, and
  // gets the defaults. As an example, '/store/abc/qr/77' has no exact entry, fails the store
  // pattern because more follows the slug, fails the invoice pattern, and ends at the QR one with
  // `noindex: true`.
  const entry = ROUTE_SEO[key] ?? PATTERNS.find(([pattern]) => pattern.test(pathname))?.[1]
  // The entry comes last so that its fields win; spreading undefined adds nothing. No entry sets
  // `url` or `canonical`, so both follow the path given: '/store/abc/invoice/12' with
  // '?from=orders' keeps the query in `url` and loses it in `canonical`.
  return { ...commonHeadValues(pathname, search), ...entry }
}
