/** A pattern like "/store/:slug/qr" fits any letter case and an optional trailing "/". */
const compile = (pattern: string) =>
  new RegExp(`^${pattern.replace(/\/$/, '').replace(/:\w+/g, '[^/]+')}/?$`, 'i')

const matcher = (patterns: string[]) => {
  const compiled = patterns.map(compile)
  return (pathname: string) => compiled.some((pattern) => pattern.test(pathname))
}

/** Pages inside the frame of signed-in users that visitors may open too. */
export const PUBLIC_PATHS = [
  '/store/:slug',
  '/store/:slug/invoice/:invoiceNumber',
  '/store/:slug/qr',
  '/transport/pay/:sessionId',
  '/market',
  '/market/lugar/:slug',
  '/market/franquicia/:slug',
]

/** Pages that stay open when a session expires, and don't lead to the login. */
export const SESSION_EXPIRY_EXEMPT_PATHS = [
  ...PUBLIC_PATHS,
  '/',
  '/landing',
  '/ruvo/info',
  '/raffles/public/:code',
  '/changelog',
  '/mercadeo',
  '/stores',
  '/bingo-online',
  '/rifas',
  '/transparencia',
  '/faq',
  '/gift-link/:token',
  '/chatqor',
  '/login',
  '/registerqor23',
  '/reset-password',
]

export const isPublicPath = matcher(PUBLIC_PATHS)
const isExemptPath = matcher(SESSION_EXPIRY_EXEMPT_PATHS)

/** Whether the page at this address goes on for a visitor when the session expires. */
export function staysWithoutSession({ pathname, hash }: { pathname: string; hash: string }) {
  const inFragment = hash.indexOf('#/')
  const route = inFragment < 0 ? pathname : hash.slice(inFragment + 1)
  return isExemptPath(route.split('?')[0]!)
}
