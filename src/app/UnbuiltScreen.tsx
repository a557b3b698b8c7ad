/*
 * Shows a notice in place of an unfinished screen, with a link onward that depends on the session:
 * the lobby for a user, the login page for a visitor.
 */
import { Hammer } from 'lucide-react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { buttonClass } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'

/** Stands in for the screens that are still to come. */
export function UnbuiltScreen() {
  // While there is no user, the link and its label both fall back to the login.
  const { user } = useAuth()
  return (
    <div className="grid min-h-[60vh] place-content-center">
      <EmptyState
        icon={<Hammer />}
        title={<h1 className="text-title">Muy pronto</h1>}
        action={
          <Link to={user ? paths.lobby : paths.login()} className={buttonClass()}>
            {user ? 'Ir al Lobby' : 'Iniciar sesión'}
          </Link>
        }
      >
        Estamos construyendo esta parte.
      </EmptyState>
    </div>
  )
}
