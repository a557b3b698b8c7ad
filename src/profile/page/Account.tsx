/*
 * Draws the account section of the profile: the date of joining, a mark for verified users, rows
 * that lead on, and the sign-out button. The row for the user's data hands control to the parent
 * through a callback, while the password and account rows open dialogs by name in one shared pile.
 * The code of both dialogs loads lazily. Setting a first password may also lead on to the parent's
 * data screen.
 */
import {
  ArrowLeftRight,
  ChevronRight,
  IdCard,
  KeyRound,
  LogOut,
  ShieldCheck,
  UserRound,
} from 'lucide-react'
import { SignOutButton } from '@/accounts/SignOutButton'
import { formatDate } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { User } from '@/core/session/user'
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
  /**
   * Called bare from the row "Mis Datos", and with forceSecuritySetup only after a first password
   * was set.
   */
  onOpenMyData: (options?: { forceSecuritySetup: boolean }) => void
}) {
  const dialogs = useDialogPile<{ password: void; accounts: void }>()
  const onwards = <ChevronRight className="size-5 text-soft" />

  // Users who signed up by Telegram have had no way to recover a password until now.
  const afterFirstPassword = () => {
    // Closed before the parent is called, so that the password dialog isn't left open when the
    // data screen comes up.
    dialogs.close('password')
    // Needs both: an account with tg_id and no stored security answer. With an answer in place, or
    // without tg_id, closing the dialog is all that happens.
    if (user.tg_id && !user.security_answer) onOpenMyData({ forceSecuritySetup: true })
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
      <SignOutButton look="danger" icon={<LogOut />} question="¿Seguro que quieres cerrar sesión?">
        Cerrar Sesión
      </SignOutButton>

      <PiledDialog of={dialogs} name="password">
        {(control) => <PasswordModal {...control} onFirstPasswordSet={afterFirstPassword} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="accounts">
        {(control) => <AccountSwitcherModal {...control} />}
      </PiledDialog>
    </ProfileSection>
  )
}
