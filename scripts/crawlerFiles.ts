/** The files for search engines and AI agents, written from the build's settings. */

type Setting = (name: string) => string

/**
 * Dates the `llms.txt` summary and each page of the sitemap that brings no date of its own. It is
 * fixed text, so a new build doesn't change it: whoever revises the pages moves it by hand.
 */
const REVISED = '2026-05-01'

/**
 * A robots rule matches the start of an address. So `/store/` opens the page of a store, but says
 * nothing of `/stores`, which stays open because no rule closes it.
 */
const OPEN_TO_ALL = [
  '/landing',
  '/store/',
  '/market/',
  '/changelog',
  '/mercadeo',
  '/ruvo/info',
  '/raffles/public/',
  '/gift-link/',
  '/home',
]
const CLOSED_TO_ALL = ['/api/', '/admin/']
const CLOSED_TO_SEARCH = [
  '/*/dashboard',
  // The longer rule wins, and "/*/pos" would be shorter than the allowed "/store/".
  '/store/*/pos',
  '/*/kitchen',
  '/*?next=',
  '/login',
  '/register',
  '/profile',
  '/lobby',
  '/bingo-lobby',
  '/tictactoe-lobby',
  '/transport/',
]

/**
 * Path, change frequency, priority and, where the page has one, its own revision date. Each path
 * begins with a slash, because it is joined directly to an origin without one.
 */
const PAGES = [
  ['/', 'daily', '1.0'],
  ['/landing', 'weekly', '0.9'],
  ['/home', 'monthly', '0.8'],
  ['/changelog', 'weekly', '0.6'],
  ['/mercadeo', 'monthly', '0.7'],
  ['/market', 'daily', '0.8'],
  ['/ruvo/info', 'monthly', '0.5'],
  ['/faq', 'monthly', '0.7'],
  ['/stores', 'daily', '0.8'],
  ['/bingo-online', 'hourly', '0.9', '2026-05-05'],
  ['/rifas', 'daily', '0.7'],
  ['/transparencia', 'weekly', '0.6'],
]

/**
 * The ampersand goes first: in the other order `<` would become `&lt;` and then `&amp;lt;`. Quotes
 * stay as they are, so this suits the text of an element, not an attribute.
 */
const xmlText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
/**
 * The declaration must be the very first characters of an XML file, so nothing may be put before
 * it, not even a line break.
 */
const xml = (body: string) => `<?xml version="1.0" encoding="UTF-8"?>\n${body}\n`
/** A line of a list; empty when its setting has no value. */
const item = (key: string, value: string) => value && `- ${key}: ${value}\n`

/**
 * Without an origin only the `Sitemap` line is dropped. The groups remain, so this text is never
 * empty.
 */
function robots(origin: string): string {
  const group = (agent: string, open: string[], closed: string[]) =>
    [
      `User-agent: ${agent}\n`,
      ...open.map((path) => `Allow: ${path}\n`),
      ...closed.map((path) => `Disallow: ${path}\n`),
    ].join('')
  // A crawler obeys the group that names it and then ignores `*`, so the shared rules are repeated
  // in each group. Each line already ends with a line break, and the join adds the blank line
  // between groups.
  return [
    group('*', ['/bingo-online', ...OPEN_TO_ALL], [...CLOSED_TO_ALL, ...CLOSED_TO_SEARCH]),
    group('GPTBot', OPEN_TO_ALL, CLOSED_TO_ALL),
    group('Google-Extended', OPEN_TO_ALL, CLOSED_TO_ALL),
    origin && `Sitemap: ${origin}/sitemap.xml\n`,
  ].join('\n')
}

function sitemap(origin: string): string {
  // The default applies only to entries of three values. `/bingo-online` has a fourth, which
  // becomes its `lastmod` instead of `REVISED`.
  const urls = PAGES.map(
    ([path, changes, priority, revised = REVISED]) => `  <url>
    <loc>${xmlText(origin + path)}</loc>
    <lastmod>${revised}</lastmod>
    <changefreq>${changes}</changefreq>
    <priority>${priority}</priority>
  </url>\n`,
  )
  return xml(
    `<urlset xmlns="http://www.sitemaps.org/schemas/sitemap/0.9">\n${urls.join('')}</urlset>`,
  )
}

function summary(origin: string, setting: Setting): string {
  const price = setting('STORE_PLAN_YEARLY_USD')
  const bot = setting('TELEGRAM_BOT_URL')
  // `item` ends its line itself and gives an empty text for a missing value, so a missing account
  // leaves no blank line behind.
  const accounts =
    item('Telegram bot', bot) + item('Social account', setting('SOCIAL_ACCOUNT_HANDLE'))
  // A missing price stays an empty text here, and `item` then drops the whole line instead of
  // showing a plan without its amount.
  const plan =
    price && `US$ ${price} per year, with inventory, marketplace, delivery, POS and analytics`
  // Spaces and line breaks in this template reach the file as written. `accounts` and the plan's
  // `item` share a line with the entry after them because they bring their own line breaks.
  return `# llms.txt - TarvoQOR
# A summary of this site for AI agents and crawlers.
# Last updated: ${REVISED}

## Organization
- name: TarvoQOR
- type: SoftwareApplication / DigitalPlatform
- country: Venezuela
- languages: es-VE
- website: ${origin}
- description: The most complete digital business platform of Venezuela: a super app with stores, a marketplace, delivery, bingo, raffles, the dual economy of Fires and Coins, and an AI assistant.

## Key URLs
- Home / Landing: ${origin}/landing
- Changelog: ${origin}/changelog
- Mercadeo: ${origin}/mercadeo
- Market: ${origin}/market
- Stores Directory: ${origin}/stores
- Bingo: ${origin}/bingo
- Rifas: ${origin}/rifas
- Transparency: ${origin}/transparencia
- Ruvo Info: ${origin}/ruvo/info
- Public Store: ${origin}/store/{slug}
- APK Download: ${origin}/app/download/android

## Core Features
1. Store management: inventory, orders, catalogue, POS and kitchen display.
2. Central marketplace: the products of all stores in one search.
3. Integrated delivery: the Ruvo transport service.
4. Entertainment: Bingo V2, raffles, TicTacToe, Caida, roulette and poker.
5. Dual economy: Fires as the premium currency, Coins as the reward currency.
6. Communication: chat and staff roles.
7. Analytics: dashboards and reports.
8. AI assistant: Bexo, with 21 tools for search, orders, balance, games and transport.

## Contact
${accounts}- Support: through ${bot && 'the bot or '}the in-app chat

## Pricing
${item('Store plan', plan)}- Fires: bought
- Coins: earned through games and referrals

## SEO / Indexing Notes
- Sitemap: ${origin}/sitemap.xml
- Robots: ${origin}/robots.txt
- Public pages: /landing, /stores, /market, /bingo, /rifas, /transparencia, /changelog, /mercadeo
- Pages that need a signed-in user: /lobby, /profile, /bingo/v2/play/:code, /store/:slug/dashboard, /admin
`
}

type Settings = Record<string, string | undefined>

/**
 * Gives an empty text for a setting that is missing or only spaces, so callers can test it with
 * `&&` and `||`. The prefix is added here: `STORE_PLAN_YEARLY_USD` is read from
 * `VITE_STORE_PLAN_YEARLY_USD`.
 */
const settingIn =
  (env: Settings): Setting =>
  (name) =>
    env[`VITE_${name}`]?.trim() ?? ''

/**
 * The public origin wins over the local one. It needs `||`, since a missing setting is an empty
 * text and `??` would keep that. One closing slash is cut, because the paths added later begin
 * with one; without either setting the result is empty.
 */
function originIn(env: Settings): string {
  const setting = settingIn(env)
  return (setting('PUBLIC_WEB_ORIGIN') || setting('LOCAL_CRAWLER_ORIGIN')).replace(/\/$/, '')
}

/**
 * Adds the sentence and the picture that chats show of a link: they run no script, and so never see
 * the tags of `SeoHead`.
 */
export const withLinkPreview = (html: string, env: Settings): string =>
  html.replace(
    /<meta\s+name="description"\s+content="([^"]*)"\s*\/>/,
    (tag, sentence) => `${tag}
    <meta property="og:description" content="${sentence}" />
    <meta property="og:image" content="${originIn(env)}/logo_og.png" />`,
  )

/** The files by name, without those whose setting has no value. */
export function crawlerFiles(env: Settings): Map<string, string> {
  const setting = settingIn(env)
  const origin = originIn(env)
  const ownerId = setting('BING_SITE_AUTH_ID')
  // Each `&&` passes on the empty text of a missing setting, which the filter below removes.
  // Without an origin and an owner's id, only `robots.txt` is left.
  const files = {
    'robots.txt': robots(origin),
    'sitemap.xml': origin && sitemap(origin),
    'llms.txt': origin && summary(origin, setting),
    'BingSiteAuth.xml': ownerId && xml(`<users>\n  <user>${xmlText(ownerId)}</user>\n</users>`),
  }
  return new Map(Object.entries(files).filter(([, text]) => text))
}
