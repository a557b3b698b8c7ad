/*
 * Reads which channels can reach the signed-in user, and requests a code through the one that is
 * pressed. The sent code goes to the parent through onSent. A skeleton stands in until the read
 * ends; after that comes either the list of channels or a notice that there is none. An error from
 * the request is shown below them.
 */
import { useQuery } from '@tanstack/react-query'
import { Mail, Send } from 'lucide-react'
import { SupportLink } from '@/core/links/SupportLink'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { List, ListRow } from '@/ui/lists/List'
import { hasFailed } from '@/ui/lists/Loaded'
import { ListSkeleton } from '@/ui/Skeleton'
import { accountQueries } from '../queries'
import { type SentCode, useCodeRequest } from './codeRequest'
import { OtherWaysIn } from './OtherWaysIn'

/** Lets the user choose how to get the code. */
export function ChannelStep({
  onSent,
  onCancel,
}: {
  onSent: (sent: SentCode) => void
  onCancel: () => void
}) {
  const { user } = useAuth()
  const read = useQuery(accountQueries.codeChannels(user?.id))
  // Without data this is an empty object, so both channels count as missing and need no further
  // test.
  const { data: channels = {} } = read
  // A failed read doesn't count as pending: it ends the skeleton, and without data the notice
  // about missing channels appears.
  const isPending = read.isPending && !hasFailed(read)
  // While a request runs, the whole fieldset is disabled, so the other channel can't be pressed as
  // well.
  const { run, isRunning, error } = useCodeRequest(onSent)
  // One channel is enough. This is also false before the data arrives, which is why the notice
  // tests isPending too.
  const isReachable = Boolean(channels.telegram || channels.email)
  return (
    <div className="grid gap-4">
      <p className="text-soft">
        Para cambiar tu contraseña, primero verifica tu identidad seleccionando dónde recibirás el
        código de 6 dígitos.
      </p>
      {isPending && <ListSkeleton rows={2} />}
      {isReachable && (
        <fieldset disabled={isRunning} className="disabled:opacity-60">
          <List label="Dónde recibir el código">
            {channels.telegram && (
              <ListRow
                icon={<Send />}
                title="Enviar por Telegram"
                note="Recibirás el código en tu chat de Telegram"
                onPress={() => void run('telegram')}
              />
            )}
            {channels.email && (
              <ListRow
                icon={<Mail />}
                title="Enviar por Email"
                note="Recibirás el código en tu correo electrónico"
                onPress={() => void run('email')}
              />
            )}
          </List>
        </fieldset>
      )}
      <OtherWaysIn />
      {!isPending && !isReachable && (
        <Notice tone="warning" title="No hay canales disponibles">
          Vincula <b>Telegram</b> o añade un <b>email</b> a tu perfil para poder cambiar tu
          contraseña. ¿Olvidaste la que tienes? <SupportLink />
        </Notice>
      )}
      {error && (
        <p role="alert" className="text-bad">
          {error}
        </p>
      )}
      <Button look="quiet" onClick={onCancel}>
        Cancelar
      </Button>
    </div>
  )
}
