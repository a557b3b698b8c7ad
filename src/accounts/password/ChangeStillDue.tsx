import { Button } from '@/ui/Button'
import { SignOutButton } from '../SignOutButton'
import { ChangeIsDue } from './ChangeIsDue'

/** Shown when the password dialog was closed although a new password is required. */
export const ChangeStillDue = ({ onChange }: { onChange: () => void }) => (
  <div className="grid gap-3">
    <ChangeIsDue />
    <Button onClick={onChange}>Cambiar Contraseña</Button>
    <SignOutButton look="quiet">Cerrar sesión</SignOutButton>
  </div>
)
