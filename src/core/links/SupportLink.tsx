import { Link } from 'react-router'
import { SUPPORT_URL } from '@/core/settings'

const LOOK = 'font-semibold underline'

/** Leads to support: to the address that the site has set, else to its page of answers. */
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
