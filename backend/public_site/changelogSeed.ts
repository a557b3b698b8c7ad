/*
 * Builds the changelog entries that the public site starts with. Rows store their age in days
 * instead of a date, so the entries look equally recent whenever the seed is built. The draft
 * comes first and gets the id changelog-0; the published rows follow in their order.
 */
import type { ChangelogEntry } from '@/public_site/records'

type Row = [
  daysAgo: number,
  hour: number,
  title: string,
  category: string,
  version: string | null,
  html: string,
]

/**
 * The first two rows share a day, so their hours decide which is newer.
 */
const PUBLISHED: Row[] = [
  [
    2,
    16,
    'Un solo bolso para todas tus tiendas',
    'tiendas',
    '1.4.0',
    '<p>Junta productos de varias tiendas y paga una sola vez.</p><ul><li>Cada tienda calcula <strong>su propio delivery</strong>.</li><li>Si se cae la conexión, tu pedido no se repite.</li></ul>',
  ],
  [
    2,
    11,
    'Calculadora BCV en la cabecera',
    'economía',
    null,
    '<p>Toca la tasa del día y pasa de bolívares a dólares sin salir de la pantalla.</p>',
  ],
  [
    9,
    14,
    'Cartones de bingo para imprimir',
    'juegos',
    '1.3.8',
    '<p>Saca hasta 120 cartones distintos en PDF, desde <a href="/#bingo-pdf">la página de inicio</a>.</p>',
  ],
  [
    16,
    12,
    'Retiros con código de un solo uso',
    'seguridad',
    '1.3.5',
    '<p>Cada retiro pide ahora un código que solo tú recibes.</p><blockquote>Nadie de TarvoQOR te pedirá ese código.</blockquote>',
  ],
  [
    27,
    15,
    'Tema claro',
    'ui',
    '1.3.0',
    '<p>Para leer bien a pleno sol: elige <em>White Sky</em> en tu perfil.</p>',
  ],
  [
    41,
    13,
    'Más liviana con datos móviles',
    'móvil',
    '1.2.0',
    '<p>Cada pantalla descarga solo lo que necesita.</p>',
  ],
]
const DRAFT: Row = [1, 12, 'Torneo semanal de bingo', 'juegos', '1.5.0', '<p>Muy pronto.</p>']

export const seededChangelog = (): ChangelogEntry[] =>
  [DRAFT, ...PUBLISHED].map((row, index) => {
    const [daysAgo, hour, title, category, version, content_html] = row
    const day = new Date(Date.now() - daysAgo * 86_400_000)
    // Hours in the rows are at UTC-4, so 16 becomes 20:20 UTC. A sum of 24 or more would roll into
    // the next day. setUTCHours returns milliseconds, hence the second Date.
    const created_at = new Date(day.setUTCHours(hour + 4, 20, 0, 0)).toISOString()
    const id = `changelog-${index}`
    // Compares by identity, which works because the array holds DRAFT itself, not a copy.
    return { id, title, category, version, content_html, created_at, is_published: row !== DRAFT }
  })
