/*
 * Lists the accounts saved on this device apart from the current one, and changes to the one that
 * is pressed. Opening the dialog rereads that list and enables the query for trips, whose result
 * only feeds the warning about a trip ahead. A switch that needs a sign-in and the button for a
 * new account both end in `goToLogin`, which passes a username, if there is one, through the
 * history's state to the login.
 */
import { useQuery } from '@tanstack/react-query'
import { Trash2, UserPlus } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { formatDateTime } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { handOver } from '@/core/session/handover'
import { useAuth } from '@/core/session/session'
import { tripAheadOf } from '@/transport/activeRide'
import { transportQueries } from '@/transport/queries'
import { Avatar } from '@/ui/Avatar'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'
import { mayLeave } from '@/ui/overlays/unsavedWork'

/** The other accounts that signed in on this device: one press changes to them. */
export function AccountSwitcherModal({
  isOpen,
  onClose,
}: {
  isOpen: boolean
  onClose: () => void
}) {
  const { user, savedAccounts, refreshSavedAccounts, switchAccount, removeSavedAccount } = useAuth()
  const navigate = useNavigate()
  const trips = useQuery({ ...transportQueries.board('ambos'), enabled: isOpen && user !== null })
  const trip = tripAheadOf(trips.data, user?.id)
  // Without a user the comparison is with `undefined`, so every saved account is listed.
  const others = savedAccounts.filter(({ id }) => id !== user?.id)

  // Another tab may have added or removed accounts.
  const reread = useEffectEvent(refreshSavedAccounts)
  // `reread` is an effect event, so it isn't a dependency: the list is read once per opening, not
  // after each render that brings a new function.
  useEffect(() => {
    if (isOpen) reread()
  }, [isOpen])

  const goToLogin = (username?: string) => {
    // Hands the till over to a colleague who may sign in there. Nobody has left yet, so this isn't awaited.
    void handOver()
    void navigate(paths.addAccount(), { state: { username } })
  }
  // Asks before closing, so that a refusal leaves the dialog open and the account unchanged. An
  // account without a token skips the question here.
  const choose = async (account: (typeof others)[number]) => {
    // On the way to the login, the question about unsaved work is asked anyway.
    if (account.token && !mayLeave()) return
    onClose()
    // Results other than 'needs-sign-in' need no further step here. An account by SMS goes to the
    // login without its username, so the name field isn't filled with it.
    if ((await switchAccount(account)) === 'needs-sign-in')
      goToLogin(account.isBySms ? undefined : account.username)
  }

  return (
    <Dialog isOpen={isOpen} title="Cambiar de cuenta" onClose={onClose}>
      <div className="grid gap-4">
        {others.length > 0 ? (
          <List label="Cuentas guardadas">
            {others.map((account) => {
              // `||` rather than `??`, so that an empty display name gives way to the username
              // too.
              const name = account.display_name || account.username
              return (
                <ListRow
                  key={account.id}
                  icon={<Avatar name={name} src={mediaUrl(account.avatar_url)} />}
                  title={name}
                  note={`@${account.username}`}
                  onPress={() => void choose(account)}
                  action={
                    <IconButton
                      isPlain
                      label="Eliminar cuenta guardada"
                      icon={<Trash2 />}
                      onClick={() => removeSavedAccount(account.id)}
                    />
                  }
                />
              )
            })}
          </List>
        ) : (
          <p className="py-4 text-center text-soft">Aún no tienes otras cuentas guardadas.</p>
        )}
        {trip && (
          <Notice tone="warning">
            Tienes un {trip.kind === 'ride' ? 'viaje' : 'delivery'}
            {trip.scheduled_at && ` (${formatDateTime(trip.scheduled_at)})`}. Con otra cuenta
            abierta, este teléfono no te avisa de él.
          </Notice>
        )}
        <Button
          look="quiet"
          icon={<UserPlus />}
          onClick={() => {
            onClose()
            goToLogin()
          }}
        >
          Agregar cuenta
        </Button>
      </div>
    </Dialog>
  )
}
