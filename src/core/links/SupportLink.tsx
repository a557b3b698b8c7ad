import { Link } from 'react-router'
import { SUPPORT_URL } from '@/core/settings'

const LOOK = 'font-semibold underline'

/** Stands wherever somebody is sent to support. A site that names no place for it has its answers. */
export const SupportLink = ({ children = 'Contacta a soporte' }: { children?: string }) =>
  SUPPORT_URL ? (
    <a href={SUPPORT_URL} className={LOOK}>
      {children}
    </a>
  ) : (
    <Link to="/support" className={LOOK}>
      {children}
    </Link>
  )
