import { publicOrigin } from '@/core/links/links'
import { parseUrl } from '@/core/parseUrl'

/** A link as somebody else's camera can follow it: with a scheme, and never to their own phone. */
export function printableLink(link: string, origin = publicOrigin()): string {
  const whole = /^https?:\/\//i.test(link) ? link : `http://${link}`
  const address = parseUrl(whole)
  return address && ['localhost', '127.0.0.1'].includes(address.hostname)
    ? origin + address.pathname + address.search
    : whole
}
