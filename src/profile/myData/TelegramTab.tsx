/*
 * Shows whether Telegram is linked and lets the user link or unlink it. Without a `tg_id` there
 * are the benefits and a link button, and with one the linked id and an unlink button. Linking
 * takes one of two paths: inside Telegram the account in use is linked directly, and elsewhere the
 * dialog opens after the password gate. Each write refreshes the user, which is what switches the
 * view.
 */
import { Link2, Unlink } from 'lucide-react'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { linkThisTelegram } from '@/core/session/linkThisTelegram'
import { useAuth } from '@/core/session/session'
import { isLinkedHere, telegramWebApp } from '@/core/session/telegram'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { profileQueries } from '../queries'
import { Points } from './parts'
import { TelegramLinkModal } from './TelegramLinkModal'
import type { PasswordGate } from './usePasswordGate'

const BENEFITS = [
  'Notificaciones instantáneas',
  'Inicio de sesión rápido',
  'Recuperación de cuenta',
  'Acceso desde el bot',
]

export function TelegramTab({ user, gate }: { user: User; gate: PasswordGate }) {
  const { refreshUser } = useAuth()
  // The web app object alone isn't enough, as Telegram's script can also define it in an ordinary
  // browser, where `initData` is empty.
  const isInTelegram = Boolean(telegramWebApp()?.initData)
  const [isLinking, setIsLinking] = useState(false)
  const unlink = useWrite({
    send: () =>
      orFoundInPlace(http.post(apiPath`/api/profile/${user.id}/unlink-telegram`), async () => {
        // Tells whether the account is already unlinked on the server. `fresh &&` is needed
        // because a user that couldn't be read has no `tg_id` either and would otherwise pass for
        // unlinked.
        const fresh = await refreshUser()
        return fresh && !fresh.tg_id
      }),
    refreshes: [profileQueries.stats(user.id).queryKey],
    refreshesUser: true,
    success: 'Telegram desvinculado',
    failure: 'Error al desvincular',
  })
  // The user name of the other account that this Telegram opened before, if linking reports one.
  // It is stored in this component because the notice that shows it appears only after the view
  // has changed to the linked one.
  const [leftAccount, setLeftAccount] = useState<string>()
  // `linkThisTelegram` resolves to the value that `onSuccess` stores, so `setLeftAccount` can be
  // passed as it is.
  const linkThis = useWrite({
    send: () => linkThisTelegram(user.id),
    refreshes: [profileQueries.stats(user.id).queryKey],
    refreshesUser: true,
    success: 'Telegram vinculado exitosamente',
    failure: 'Error al vincular',
    onSuccess: setLeftAccount,
  })
  // Waits for the gate before it sends anything. If the password isn't confirmed, the link stays
  // and no request is made.
  const askToUnlink = async () => {
    if (await gate.pass('desvincular Telegram')) await unlink.run()
  }

  // Uses `passAny` where unlinking uses `pass`. The dialog opens only on a truthy answer, so
  // giving up at the password leaves the tab unchanged.
  const askToLink = async () => {
    if (isInTelegram) await linkThis.run()
    // Asks for the password: a linked Telegram can sign in, and the phone may be in other hands.
    else if (await gate.passAny('vincular un Telegram')) setIsLinking(true)
  }

  // The link button is also busy while the gate is running, which prevents a second press during
  // the password check. When another Telegram is linked than the one in use, the notice says so
  // and asks to unlink it first.
  return (
    <div className="grid gap-4">
      {user.tg_id ? (
        <>
          <Notice tone="good" title="Telegram Vinculado">
            <p>
              ID: <b>{user.tg_id}</b>
            </p>
            <p className="text-soft">
              {isInTelegram && !isLinkedHere(user)
                ? 'Es otro Telegram, no el que usas ahora. Desvincúlalo y vincula este.'
                : 'Tu cuenta de Telegram está conectada con TarvoQOR'}
            </p>
            {leftAccount && (
              <p>
                «Telegram» abre ahora esta cuenta. La otra, @{leftAccount}, está vacía y ya no la
                necesitas.
              </p>
            )}
          </Notice>
          <Button
            look="danger"
            icon={<Unlink />}
            isBusy={gate.isRunning || unlink.isRunning}
            onClick={() => void askToUnlink()}
          >
            Desvincular Telegram
          </Button>
          <p className="text-center text-note text-coin">
            Se requerirá tu contraseña para desvincular tu cuenta de Telegram
          </p>
        </>
      ) : (
        <>
          <Points title="¿Por qué vincular Telegram?" points={BENEFITS} />
          <Button
            icon={<Link2 />}
            isBusy={gate.isRunning || linkThis.isRunning}
            onClick={() => void askToLink()}
          >
            Vincular Telegram
          </Button>
          <p className="text-center text-note text-faint">
            {isInTelegram
              ? 'Después entras en esta cuenta con un toque en «Telegram»'
              : 'Puedes vincular de forma automática con el bot o manualmente'}
          </p>
        </>
      )}
      <TelegramLinkModal userId={user.id} isOpen={isLinking} onClose={() => setIsLinking(false)} />
    </div>
  )
}
