/*
 * Lists the planet's events, with their time, text and any rewards. The caller supplies the read,
 * and LoadedList gets the texts for a failed or empty one. Nothing here marks an event as read: a
 * row just follows its `is_read`, with a tinted background while unread and a softer title
 * afterwards.
 */
import { Bell, Radar, Store, Swords } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatDateTime } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { PlanetEvent } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { LoadedList, type Read } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { iconOf } from '../vocabulary'

/**
 * Partial, as an event may have a type without an entry. The lookup then gives undefined and React
 * draws no icon, but the fixed width of its column keeps the texts aligned.
 */
const ICONS: Partial<Record<string, ReactNode>> = {
  exploration: <Radar className="text-[#22d3ee]" />,
  pvp: <Swords className="text-bad" />,
  system: <Bell className="text-coin" />,
  market: <Store className="text-good" />,
}

/**
 * Rewards are optional, and an event without `data` or `rewards` leaves out their row. Within one
 * event each reward's `key` is also its React key, so it shouldn't repeat there.
 */
export const EventsDialog = ({
  read,
  ...control
}: DialogControl & { read: Read<PlanetEvent[]> }) => (
  <Dialog {...control} title="BUZÓN DE EVENTOS">
    <LoadedList
      read={read}
      label="Eventos"
      failure="No pudimos leer tus eventos"
      empty="No hay eventos registrados recientemente."
    >
      {(event) => (
        <li key={event.id} className={cx('flex gap-3 p-4', !event.is_read && 'bg-accent/10')}>
          <span className="w-5 shrink-0 pt-0.5 [&>svg]:size-5">{ICONS[event.type]}</span>
          <div className="grid min-w-0 grow gap-1">
            <p className="flex flex-wrap items-baseline justify-between gap-x-3">
              <b className={cx(event.is_read && 'font-semibold text-soft')}>{event.title}</b>
              <time className="text-note text-faint">{formatDateTime(event.created_at)}</time>
            </p>
            <p className="text-soft wrap-anywhere">{event.message}</p>
            {event.data?.rewards && (
              <p className="flex flex-wrap gap-1.5">
                {event.data.rewards.map(({ key, amount }) => (
                  <span key={key} className="rounded-full bg-raised px-2 py-0.5 text-note">
                    {iconOf(key)} {amount}
                  </span>
                ))}
              </p>
            )}
          </div>
        </li>
      )}
    </LoadedList>
  </Dialog>
)
