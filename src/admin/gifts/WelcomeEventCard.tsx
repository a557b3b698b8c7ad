/*
 * Shows one gift rule with its amounts, claims and segment, and offers to pause or start, edit or
 * delete it. The three writes share a key and the query they refresh, and each can look up in the
 * stored list whether its effect is there. Editing is left to the parent through onEdit. The card
 * keeps no copy of the event, so a new state appears once the refreshed list comes back down as a
 * prop.
 */
import { Pause, Pencil, Play, Trash2 } from 'lucide-react'
import { formatShortAmount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import type { WelcomeEvent } from '../giftRecords'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { refuseIfChanged } from '../shared/useStoredRow'
import { draftOf } from './eventDraft'
import { claimsText, eventTypeName, segmentName } from './eventTexts'
import { welcomeEventsQuery } from './queries'

/** One rule, and what it has given so far. */
export function WelcomeEventCard({ event, onEdit }: { event: WelcomeEvent; onEdit: () => void }) {
  // An event without is_active counts as inactive here, so it gets the button that activates it.
  const { id, name, is_active: isActive = false, tutorial_id, total_coins_claimed } = event
  // Spread into all three actions. The key holds the id, for example welcome-event:7, so
  // activating, deactivating and deleting one event count as acts on the same thing, apart from
  // those on other cards.
  const action = {
    on: `welcome-event:${id}`,
    refreshes: [welcomeEventsQuery.queryKey] as const,
  }
  // Reads the list anew instead of trusting the prop, which may be out of date. It yields
  // undefined once the event is gone. The query includes inactive events, so a paused one is still
  // found; otherwise it would look deleted.
  const readEvent = async () =>
    (await readNow(welcomeEventsQuery)).find((one) => sameId(one.id, id))
  // The comparison runs on drafts, so only editable fields count: a claim made meanwhile changes
  // the totals but isn't seen as an edit. If the event is no longer in the list, it is compared
  // with itself and passes, which leaves the verdict to the request.
  const activate = useAction<void, unknown, void>({
    ...action,
    does: 'activate',
    // Activating gives Fires to many users, so a colleague's change of the amounts must be seen first.
    before: async () => refuseIfChanged(draftOf(event), draftOf((await readEvent()) ?? event)),
    send: () => http.post(apiPath`/api/admin/welcome/events/${id}/activate`),
    find: async () => (await readEvent())?.is_active === true,
    success: '✅ Evento activado',
    failure: 'Error al activar evento',
  })
  const deactivate = useAction({
    ...action,
    does: 'deactivate',
    send: () => http.post(apiPath`/api/admin/welcome/events/${id}/deactivate`),
    // Compared with false instead of negated: for a deleted event the left side is undefined,
    // which must not pass for a successful deactivation.
    find: async () => (await readEvent())?.is_active === false,
    success: '⏸️ Evento desactivado',
    failure: 'Error al desactivar evento',
  })
  const remove = useAction({
    ...action,
    does: 'delete',
    // Of the three actions, only this one carries a question, as it can't be undone.
    question: () =>
      `¿Estás seguro de eliminar el evento "${name}"? Esta acción no se puede deshacer.`,
    send: () => http.delete(apiPath`/api/admin/welcome/events/${id}`),
    // Here a missing event is the proof of success, the reverse of the other two lookups.
    find: async () => !(await readEvent()),
    success: '🗑️ Evento eliminado',
    failure: 'Error al eliminar evento',
  })
  // The root is a list item, so the parent must render a ul. Both toggling hooks run on every
  // render, as hooks must, and isActive merely picks which button appears. Editing is disabled
  // while the deletion is closed. iconOnly is defined further down, which works because it is
  // first called when a card renders, after the module has loaded.
  return (
    <li>
      <Card className="flex h-full gap-3">
        <div className="grid min-w-0 flex-1 content-start gap-2">
          <h2 className="text-section wrap-anywhere">{name}</h2>
          <p className="flex flex-wrap gap-1.5">
            <Badge tone={isActive ? 'good' : 'neutral'}>{isActive ? 'Activo' : 'Inactivo'}</Badge>
            <Badge>{eventTypeName(event.event_type)}</Badge>
            {tutorial_id && (
              <span title={`Tutorial vinculado: ${tutorial_id}`}>
                <Badge tone="accent">Tutorial</Badge>
              </span>
            )}
          </p>
          <p className="whitespace-pre-line wrap-anywhere text-soft">{event.message}</p>
          <p className="flex flex-wrap gap-x-4 gap-y-1 font-semibold">
            <span>🪙 {formatShortAmount(event.coins_amount)}</span>
            <span>🔥 {formatShortAmount(event.fires_amount)}</span>
          </p>
          <p className="flex flex-wrap gap-x-4 gap-y-1 text-note text-soft">
            <span>{claimsText(event)}</span>
            <span>🎯 {segmentName(event.target_segment)}</span>
            {toNumber(total_coins_claimed) !== 0 && (
              <span>💰 {formatShortAmount(total_coins_claimed)} 🪙 distribuidos</span>
            )}
          </p>
        </div>
        <div className="grid content-start gap-2">
          {isActive ? (
            <ActionButton
              of={deactivate}
              whom={name}
              icon={<Pause />}
              {...iconOnly('Desactivar evento')}
            />
          ) : (
            <ActionButton
              of={activate}
              whom={name}
              icon={<Play />}
              {...iconOnly('Activar evento')}
            />
          )}
          <IconButton
            label={`Editar evento ${name ?? ''}`}
            icon={<Pencil />}
            disabled={remove.isClosed}
            onClick={onEdit}
          />
          <ActionButton
            of={remove}
            whom={name}
            icon={<Trash2 />}
            {...iconOnly('Eliminar evento')}
          />
        </div>
      </Card>
    </li>
  )
}

/** A button that shows only an icon; its text is for screen readers. */
const iconOnly = (title: string) => ({
  title,
  look: 'quiet' as const,
  className: 'size-11 min-h-11! p-0! text-soft! [&>svg]:size-5!',
  children: <span className="sr-only">{title}</span>,
})
