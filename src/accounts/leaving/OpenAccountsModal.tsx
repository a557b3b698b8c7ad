/*
 * Lists the other open accounts at a sign-out and offers to close them all, to close only the
 * current one, or to stay. It holds no state: the list, the busy flag and the actions come from
 * the sign-out button, and the choice goes back through `leave`.
 */
import { mediaUrl } from '@/core/links/media'
import { type SavedAccount, useAuth } from '@/core/session/session'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'

/** Asks at a sign-out what to do with other accounts that open here without a password. */
export function OpenAccountsModal({
  isOpen,
  onClose,
  others,
  isLeaving,
  leave,
}: {
  isOpen: boolean
  onClose: () => void
  /**
   * The accounts besides the current one. The texts expect at least one: exactly one gives the
   * singular, any other number the plural.
   */
  others: SavedAccount[]
  /**
   * Disables all three buttons while the sign-out runs, so that a second choice can't follow the
   * first.
   */
  isLeaving: boolean
  /**
   * Receives the accounts to close along with the current one, or nothing to leave them open. Wrap
   * it in a function when used as a click handler, or the event would arrive as `closing`.
   */
  leave: (closing?: SavedAccount[]) => void
}) {
  const { user } = useAuth()
  return (
    <Dialog isOpen={isOpen} title="Cerrar Sesión" onClose={onClose} isBusy={isLeaving}>
      <div className="grid gap-4 pb-5">
        <p className="text-soft">
          {others.length === 1 ? 'Otra cuenta sigue abierta' : 'Otras cuentas siguen abiertas'} en
          este dispositivo. Quien lo use después de ti podrá entrar sin contraseña:
        </p>
        <List label="Cuentas abiertas">
          {others.map(({ id, username, display_name, avatar_url }) => (
            <ListRow
              key={id}
              icon={<Avatar name={display_name || username} src={mediaUrl(avatar_url)} />}
              title={display_name || username}
              note={`@${username}`}
            />
          ))}
        </List>
      </div>
      <DialogFooter className="grid gap-3">
        <Button look="danger" disabled={isLeaving} onClick={() => leave(others)}>
          Cerrar todas
        </Button>
        <Button look="quiet" disabled={isLeaving} onClick={() => leave()}>
          <span className="min-w-0 truncate">Cerrar solo @{user?.username}</span>
        </Button>
        <Button look="plain" disabled={isLeaving} onClick={onClose}>
          Cancelar
        </Button>
      </DialogFooter>
    </Dialog>
  )
}
