import {
  ArrowLeftRight,
  ChevronRight,
  IdCard,
  KeyRound,
  LogOut,
  ShieldCheck,
  UserRound,
} from 'lucide-react'
import { useState } from 'react'
import { formatDate } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { Button } from '@/ui/Button'
import { List, ListRow } from '@/ui/lists/List'
import { ProfileSection } from './ProfileSection'

const PasswordModal = lazyPart(() =>
  import('@/accounts/PasswordModal').then((m) => m.PasswordModal),
)
const AccountSwitcherModal = lazyPart(() =>
  import('@/accounts/AccountSwitcherModal').then((m) => m.AccountSwitcherModal),
)

export function Account({
  user,
  onOpenMyData,
}: {
  user: User
  onOpenMyData: (options?: { forceSecuritySetup: boolean }) => void
}) {
  const { logout } = useAuth()
  const dialogs = useDialogPile<{ password: void; accounts: void }>()
  const onwards = <ChevronRight className="size-5 text-soft" />

  // Who came by Telegram has had no way to recover a password until now.
  const afterFirstPassword = () => {
    dialogs.close('password')
    if (user.tg_id && !user.security_answer) onOpenMyData({ forceSecuritySetup: true })
  }
  const [isLeaving, setIsLeaving] = useState(false)
  const signOut = () => {
    if (!window.confirm('¿Seguro que quieres cerrar sesión?')) return
    setIsLeaving(true)
    void logout()
  }

  return (
    <ProfileSection icon={<UserRound />} title="Información de Cuenta">
      <List>
        <li className="flex flex-wrap justify-between gap-x-3 px-4 py-3 text-note text-soft">
          Miembro desde: {formatDate(user.created_at)}
          {user.is_verified && (
            <span className="flex items-center gap-1.5 font-semibold text-good">
              <ShieldCheck className="size-4" />
              Cuenta verificada
            </span>
          )}
        </li>
        <ListRow icon={<IdCard />} title="Mis Datos" end={onwards} onPress={() => onOpenMyData()} />
        <ListRow
          icon={<KeyRound />}
          title="Cambiar Contraseña"
          end={onwards}
          onPress={() => dialogs.open('password')}
        />
        <ListRow
          icon={<ArrowLeftRight />}
          title="Cambiar de cuenta"
          end={onwards}
          onPress={() => dialogs.open('accounts')}
        />
      </List>
      <Button look="danger" icon={<LogOut />} isBusy={isLeaving} onClick={signOut}>
        Cerrar Sesión
      </Button>

      <PiledDialog of={dialogs} name="password">
        {(control) => <PasswordModal {...control} onFirstPasswordSet={afterFirstPassword} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="accounts">
        {(control) => <AccountSwitcherModal {...control} />}
      </PiledDialog>
    </ProfileSection>
  )
}
