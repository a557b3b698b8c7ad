import { Link, useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { type ButtonLook, buttonClass } from '@/ui/Button'

/** Leads a visitor to the login, and from there back to this page. */
export function SignInLink({ size }: Pick<ButtonLook, 'size'>) {
  const { pathname, search } = useLocation()
  return (
    <Link to={paths.login(pathname + search)} className={buttonClass({ size })}>
      Iniciar sesión
    </Link>
  )
}
