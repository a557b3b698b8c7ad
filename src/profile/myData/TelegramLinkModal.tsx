/*
 * Links a Telegram account in a dialog, either with a ticket for the bot or with an id typed by
 * hand. In bot mode a ticket is fetched and shown as a link and a token, and `useLinkWatch`
 * reports when the link is made. In manual mode the typed id is checked and posted. Both ways
 * refresh the profile stats and close the dialog through `onClose`.
 */
import { useQuery } from '@tanstack/react-query'
import { ExternalLink } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { CopyButton } from '@/core/links/CopyButton'
import { safeHref } from '@/core/links/sitePaths'
import { apiPath, http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { TELEGRAM_ID_BOT_HANDLE, TELEGRAM_ID_BOT_URL } from '@/core/settings'
import { sameId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Button, buttonClass, type ButtonLook } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { PageSpinner, Spinner } from '@/ui/Spinner'
import { Tabs } from '@/ui/Tabs'
import type { TelegramLinkTicket } from '../myDataRecords'
import { profileQueries } from '../queries'
import { BOX, EnterForm } from './parts'
import { myDataQueries } from './queries'
import { isTelegramId } from './rules'
import { useLinkWatch } from './useLinkWatch'
import { type Opening, useOpening } from './useOpening'

/**
 * `as const` keeps the values as the literals 'bot' and 'manual', so `Tabs` can hand them to
 * `setMode`. Plain strings would not fit its type.
 */
const MODES = [
  { value: 'bot', label: '🤖 Con Bot' },
  { value: 'manual', label: '✍️ Manual' },
] as const

interface LinkProps {
  userId: string
  onClose: () => void
}

/** Links a Telegram account, through the bot or by its id. Each opening starts anew. */
export function TelegramLinkModal({ isOpen, ...props }: LinkProps & { isOpen: boolean }) {
  // `opening.number` is the key of `Ways`. A new number makes React mount it afresh, which clears
  // the chosen mode and the typed id left from the last time.
  const opening = useOpening(isOpen)
  return (
    <Dialog isOpen={isOpen} title="💬 Vincular Telegram" onClose={props.onClose}>
      <Ways key={opening.number} opening={opening} {...props} />
    </Dialog>
  )
}

/**
 * Holds the state shared by the two ways and runs both the ticket query and the watch, so that
 * these outlive a switch of tabs.
 */
function Ways({ userId, opening, onClose }: LinkProps & { opening: Opening }) {
  const [mode, setMode] = useState<'bot' | 'manual'>('bot')
  // Kept here and not in `ByHand`, which is unmounted in bot mode. A look at the other tab would
  // otherwise lose the typed id.
  const [typedId, setTypedId] = useState('')
  // A ticket is fetched only while the dialog is open in bot mode, so someone who goes on in
  // manual mode causes no further request.
  const ticket = useQuery({
    ...myDataQueries.telegramTicket(userId, opening),
    enabled: opening.isOpen && mode === 'bot',
  })
  // Starts once there is a ticket, since nothing can be confirmed before. The mode isn't part of
  // the condition: after a ticket has arrived, a link made through the bot is still noticed with
  // the manual tab open.
  const isWaiting = useLinkWatch(opening.isOpen && ticket.isSuccess, () => {
    toast.success('¡Telegram vinculado exitosamente!')
    // The link was made in Telegram and not by a write of this page, so the stats have to be read
    // again by hand. `ByHand` leaves this to `refreshes`.
    readAgain([profileQueries.stats(userId).queryKey])
    onClose()
  })

  // `isFetching` is tested before the data, so a retry shows the spinner too. When fetching has
  // ended without data, the retry button takes the place of the ticket.
  return (
    <Tabs isEven label="Forma de vincular" tabs={MODES} value={mode} onChange={setMode}>
      {mode === 'manual' ? (
        <ByHand {...{ userId, onClose, typedId }} onType={setTypedId} />
      ) : ticket.isFetching ? (
        <PageSpinner />
      ) : (
        <div className="grid gap-4">
          <NumberedSteps
            first="Click en el botón de abajo para abrir Telegram"
            second={<>Envía el comando {START} al bot</>}
            third="Espera la confirmación (automático)"
          />
          {ticket.data ? (
            <Ticket ticket={ticket.data} isWaiting={isWaiting} />
          ) : (
            <Button look="quiet" onClick={() => void ticket.refetch()}>
              Reintentar
            </Button>
          )}
        </div>
      )}
    </Tabs>
  )
}

/**
 * Shows only the first 16 characters of the token, as it is there to be recognised, while the copy
 * button gets all of it. A ticket without a token just leaves that box out.
 */
function Ticket({ ticket, isWaiting }: { ticket: TelegramLinkTicket; isWaiting: boolean }) {
  return (
    <>
      <TelegramLink address={ticket.telegramUrl}>Abrir Bot de Telegram</TelegramLink>
      {isWaiting && (
        <p className="flex items-center justify-center gap-2 text-soft">
          <Spinner className="size-4" />
          Esperando vinculación...
        </p>
      )}
      {ticket.linkToken && (
        <div className="flex items-center justify-between gap-3 rounded-field bg-raised p-3">
          <div className="min-w-0 text-note text-faint">
            <p>Token de sesión:</p>
            <code className="text-ink">{ticket.linkToken.slice(0, 16)}...</code>
            <p>Expira en 15 minutos</p>
          </div>
          <CopyButton size="small" text={ticket.linkToken} success="Token copiado">
            Copiar
          </CopyButton>
        </div>
      )}
    </>
  )
}

/**
 * Links by an id that the user looks up and types. The steps for finding it need a bot handle in
 * the settings; without one, the field stands alone.
 */
function ByHand({
  userId,
  onClose,
  typedId,
  onType,
}: LinkProps & { typedId: string; onType: (text: string) => void }) {
  const { refreshUser } = useAuth()
  const link = useWrite({
    // The second function reads the user again and tells whether the account already carries the
    // typed id. A request whose answer was lost can thus be recognised as done. The typed text is
    // trimmed for the comparison.
    send: () =>
      orFoundInPlace(
        http.post(apiPath`/api/profile/${userId}/link-telegram-manual`, { tg_id: typedId }),
        async () => sameId((await refreshUser())?.tg_id, typedId.trim()),
      ),
    refreshes: [profileQueries.stats(userId).queryKey],
    refreshesUser: true,
    success: 'Telegram vinculado exitosamente',
    failure: 'Error al vincular',
    onSuccess: onClose,
  })
  // The button only requires some text, so the format is checked here, before anything is sent. An
  // invalid id gives a toast and leaves the text in place to be corrected.
  const send = () => {
    if (isTelegramId(typedId)) void link.run()
    else toast.error('ID de Telegram inválido')
  }
  return (
    <EnterForm onSend={send}>
      {TELEGRAM_ID_BOT_HANDLE && (
        <>
          <NumberedSteps
            first={`Abre Telegram y busca ${TELEGRAM_ID_BOT_HANDLE}`}
            second={<>Envía {START} al bot</>}
            third="Copia tu ID y pégalo abajo"
          />
          <TelegramLink look="quiet" address={TELEGRAM_ID_BOT_URL}>
            Abrir {TELEGRAM_ID_BOT_HANDLE}
          </TelegramLink>
        </>
      )}
      <TextField
        label="Tu Telegram ID"
        placeholder="123456789"
        inputMode="numeric"
        autoComplete="off"
        value={typedId}
        onChange={onType}
      />
      <Button type="submit" isBusy={link.isRunning} disabled={!typedId}>
        {link.isRunning ? 'Vinculando...' : 'Vincular Telegram'}
      </Button>
    </EnterForm>
  )
}

/**
 * Declared below the components that use it, which works because they read it while rendering,
 * after the whole module has been evaluated.
 */
const START = <code className="rounded bg-raised px-1.5 text-ink">/start</code>

/**
 * Numbers the steps by the order in which the props are written, since `Object.entries` keeps
 * insertion order for such keys. The names don't count: writing `second` before `first` would make
 * it "Paso 1".
 */
const NumberedSteps = (steps: Record<'first' | 'second' | 'third', ReactNode>) => (
  <ol className={`${BOX} text-soft`}>
    {Object.entries(steps).map(([name, step], index) => (
      <li key={name}>
        <b className="text-ink">Paso {index + 1}:</b> {step}
      </li>
    ))}
  </ol>
)

function TelegramLink({
  address,
  look,
  children,
}: Pick<ButtonLook, 'look'> & { address: string; children: ReactNode }) {
  // The address passes through `safeHref` before it reaches the page. A falsy result renders no
  // link at all, so callers need no check of their own.
  const href = safeHref(address)
  return (
    href && (
      <a href={href} target="_blank" rel="noopener noreferrer" className={buttonClass({ look })}>
        <ExternalLink />
        {children}
      </a>
    )
  )
}
