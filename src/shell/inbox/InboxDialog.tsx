/*
 * Draws the inbox as category tabs over a single read that the caller hands in. Each tab is a
 * filtered view of that same data, so changing tabs starts no request here. The sought message and
 * the reload function go down to the rows. Marking everything as read is sent to the server first,
 * and the shown messages change once that has succeeded.
 */
import { Inbox as InboxIcon } from 'lucide-react'
import { useState } from 'react'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { TELEGRAM_GROUP_URL } from '@/core/settings'
import { useWrite } from '@/core/writes/useWrite'
import { isDriver } from '@/transport/drivers'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded, partOf } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { Tabs } from '@/ui/Tabs'
import { staysUntilDone } from '../untilDone'
import { MessageRows } from './MessageRows'
import { type InboxTab, inboxTabs, messagesIn } from './messages'
import { type Inbox, useInboxChanges } from './useInbox'

/** All messages of the user by category, with the actions that each one needs. */
export function InboxDialog({
  isOpen,
  onClose,
  inbox,
  sought,
}: {
  isOpen: boolean
  onClose: () => void
  inbox: Inbox
  /** The id of the message to begin at; empty for none. */
  sought: string
}) {
  const { user } = useAuth()
  // The tab is stored with the sought value it was chosen under, so no effect has to reset it. If
  // a tab is picked while sought is '' and then message 'a1' is sought, the two values differ and
  // 'all' shows until the user picks again. Should sought return to '' before that, the earlier
  // tab comes back.
  const [chosen, setChosen] = useState({ tab: 'all' as InboxTab, sought })
  // The sought message may be in another category, so all are shown.
  const tab = chosen.sought === sought ? chosen.tab : 'all'

  return (
    <Dialog isOpen={isOpen} title="📬 Buzón" onClose={onClose} width="wide">
      <div className="grid content-start gap-4 sm:min-h-128">
        <div className="flex items-center justify-between gap-3">
          <p className="text-soft">Centro estándar de mensajes y notificaciones</p>
          <GroupButton />
        </div>
        <Tabs
          label="Categorías"
          tabs={inboxTabs(inbox.read.data, isDriver(user))}
          value={tab}
          onChange={(next) => setChosen({ tab: next, sought })}
        >
          <div className="grid gap-3">
            {inbox.read.data?.some((one) => !(one.is_read || staysUntilDone(one))) && (
              <ReadAllButton />
            )}
            <Messages {...{ inbox, tab, sought, onClose }} />
          </div>
        </Tabs>
      </div>
    </Dialog>
  )
}

function Messages({
  inbox,
  tab,
  ...rest
}: {
  inbox: Inbox
  tab: InboxTab
  sought: string
  onClose: () => void
}) {
  // refetch comes after the spread, so it replaces one that partOf may return, and a reload from
  // here goes through inbox.load just as onReload does.
  const read = { ...partOf(inbox.read, (all) => messagesIn(tab, all)), refetch: inbox.load }
  // The rows are keyed by tab, so a change of category mounts them afresh and drops the state they
  // held.
  return (
    <Loaded read={read} failure="No pudimos cargar tus mensajes">
      {(messages) =>
        messages.length === 0 ? (
          <EmptyState icon={<InboxIcon />} title="No tienes mensajes" />
        ) : (
          <MessageRows key={tab} onReload={inbox.load} messages={messages} {...rest} />
        )
      }
    </Loaded>
  )
}

/**
 * InboxDialog shows this only while some unread message is not held back by staysUntilDone, so it
 * disappears once just those are left unread.
 */
function ReadAllButton() {
  const inbox = useInboxChanges()
  const readAll = useWrite({
    send: () =>
      http.put<{ count?: number }>('/api/messages/read-all', undefined, { isDirect: true }),
    refreshes: { nothingBecause: 'the inbox shows them as read itself' },
    success: ({ count }) =>
      count === 1
        ? '1 mensaje marcado como leído'
        : `${count || 'Todos'} mensajes marcados como leídos`,
    failure: 'Error al marcar todos como leídos',
    // No refresh is asked for above, so this call is what makes the open list show the change.
    onSuccess: () => inbox.showAllRead(),
  })
  return (
    <Button
      look="plain"
      className="-my-2 justify-self-end"
      isBusy={readAll.isRunning}
      onClick={() => void readAll.run()}
    >
      ✔️ Marcar todos como leídos
    </Button>
  )
}

const GroupButton = () => (
  <Button
    look="quiet"
    className="shrink-0"
    title="Abrir grupo oficial de Telegram"
    onClick={() => {
      if (TELEGRAM_GROUP_URL) window.open(TELEGRAM_GROUP_URL, '_blank', 'noopener')
      else toast('El grupo oficial todavía no está disponible')
    }}
  >
    📢 Grupo
  </Button>
)
