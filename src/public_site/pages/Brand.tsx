/*
 * Links home with logo and name, and holds the logo's path, which the product carousel uses as its
 * fallback picture.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'

export const LOGO = '/logoTARVOQOR.png'

export function Brand() {
  return (
    <Link
      to={paths.home}
      className="flex min-h-11 w-fit items-center gap-2.5 text-section font-extrabold"
    >
      <img src={LOGO} alt="" className="size-8" />
      TARVOQOR
    </Link>
  )
}
