import { Link } from 'react-router'
import { paths } from '@/core/paths'
import { useAuth } from '@/core/session'
import { Button, buttonClass } from '@/ui/Button'
import { Unbuilt } from '@/ui/Unbuilt'

/** Stands in for the screens that are still to come. */
export function UnbuiltScreen() {
  const { user, logout } = useAuth()
  return (
    <div className="grid min-h-[60vh] place-content-center">
      <Unbuilt
        title={<h1 className="text-title">Muy pronto</h1>}
        action={
          <div className="grid gap-2">
            <Link to={user ? paths.lobby : paths.login()} className={buttonClass()}>
              {user ? 'Ir al Lobby' : 'Iniciar sesión'}
            </Link>
            {/* The profile will offer it; until then there must be a way out. */}
            {user && (
              <Button look="plain" onClick={() => void logout()}>
                Cerrar sesión
              </Button>
            )}
          </div>
        }
      />
    </div>
  )
}
