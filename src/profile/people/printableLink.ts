import { publicOrigin } from '@/core/links/links'
import { parseUrl } from '@/core/parseUrl'

/** A link that another person's camera can follow: with a scheme, and never to `localhost`. */
export function printableLink(link: string, origin = publicOrigin()): string {
  const whole = /^https?:\/\//i.test(link) ? link : `http://${link}`
  const address = parseUrl(whole)
  return address && ['localhost', '127.0.0.1'].includes(address.hostname)
    ? origin + address.pathname + address.search
    : whole
}
