import { Button } from '@/ui/Button'
import { SignOutButton } from '../SignOutButton'
import { ChangeIsDue } from './ChangeIsDue'

/** What is left to do for somebody who closed the password dialog without a new password. */
export const ChangeStillDue = ({ onChange }: { onChange: () => void }) => (
  <div className="grid gap-3">
    <ChangeIsDue />
    <Button onClick={onChange}>Cambiar Contraseña</Button>
    <SignOutButton look="quiet">Cerrar sesión</SignOutButton>
  </div>
)
