/*
 * Heads the raffle room with its name, status and key facts, the way back and the actions open to
 * the viewer. It reads the room and passes it on to the host's tools and the share menu, while
 * help opens through the pile of dialogs. Notices follow for a cancelled raffle and for numbers
 * that still await the host's approval.
 */
import { ArrowLeft, CircleHelp, Share2 } from 'lucide-react'
import { useNavigate } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { formatCount } from '@/core/format'
import { ContactText } from '@/core/links/ContactText'
import { LatePopup } from '@/core/screens/LatePopup'
import { lazyPart } from '@/core/screens/lazyPart'
import { Badge, Notice, type Tone } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'
import type { RaffleStatus } from '../records'
import type { RoomPile } from './dialogs'
import { HostTools } from './HostTools'
import { formatRelativeTime, formatTimeToDraw } from './texts'
import type { Room } from './useRaffleRoom'
import { useWayBack } from './useWayBack'

/**
 * A lazy part has to be a component, so the named export is picked out of the module here.
 * LatePopup below gets both this part and a trigger button.
 */
const ShareMenu = lazyPart(() => import('./ShareMenu').then((m) => m.ShareMenu))

/**
 * Partial because cancelled has no entry: the header announces that status with a notice instead
 * of a badge. The lookup then gives undefined, and the badge is skipped.
 */
const BADGES: Partial<Record<RaffleStatus, [Tone, string]>> = {
  active: ['good', 'ACTIVA'],
  pending: ['warning', 'PENDIENTE'],
  finished: ['bad', 'FINALIZADA'],
}

export function RoomHeader({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, participants } = room
  const navigate = useNavigate()
  const back = useWayBack()
  const badge = BADGES[raffle.status]
  // Stops the countdown for a raffle that has ended, even if a scheduled draw date is still on its
  // record.
  const isOver = raffle.status === 'finished' || raffle.status === 'cancelled'
  return (
    <header className="@container grid grid-cols-1 gap-2">
      <div className="flex flex-wrap items-center gap-2">
        <IconButton
          label={back.label}
          icon={<ArrowLeft />}
          onClick={() => void navigate(back.to)}
        />
        <div className="min-w-40 flex-1 px-1 sm:min-w-56">
          <h1 className="mr-2 inline text-[1.25rem] leading-tight font-extrabold tracking-tight wrap-anywhere md:text-title">
            {raffle.name}
          </h1>
          {badge && <Badge tone={badge[0]}>{badge[1]}</Badge>}
        </div>
        <IconButton
          label="Cómo funciona esta rifa"
          icon={<CircleHelp />}
          onClick={() => dialogs.openOver('help')}
        />
        <LatePopup part={ShareMenu} trigger={<IconButton label="Compartir" icon={<Share2 />} />}>
          {(trigger) => <ShareMenu {...{ room, trigger }} />}
        </LatePopup>
        <HostTools room={room} dialogs={dialogs} />
      </div>
      {raffle.description && <p className="wrap-anywhere text-soft">{raffle.description}</p>}
      <p className="flex flex-wrap gap-x-3 text-note text-soft [&_b]:text-ink">
        <span>
          Creada <span className="lowercase">{formatRelativeTime(raffle.createdAt)}</span>
        </span>
        <span>{formatCount(participants)} participantes</span>
        <span>
          Código: <b>{raffle.code}</b>
        </span>
        {raffle.drawMode === 'scheduled' && raffle.scheduledDrawAt && !isOver && (
          <Countdown to={raffle.scheduledDrawAt} />
        )}
      </p>
      {raffle.status === 'cancelled' && <Notice tone="bad" title="Rifa cancelada" />}
      <AwaitedHost room={room} />
    </header>
  )
}

/**
 * The viewer's numbers that the host hasn't approved: a buyer who has paid mustn't take them for
 * bought. Numbers of a purchase that is still open in another tab look the same, so the text says
 * "if".
 */
function AwaitedHost({ room: { raffle, userNumbers, taken, isHost } }: { room: Room }) {
  // Picks out the viewer's own numbers whose state on the board is reserved. If the viewer holds
  // 3, 7 and 9 and only 3 and 9 are reserved, the title reads "Sin aprobar: 3, 9".
  const asked = userNumbers.filter((idx) => taken.get(idx) === 'reserved')
  // The notice makes sense for a buyer in an active prize raffle, the mode in which the host
  // approves requests. Without any reserved number it would have an empty list in its title, so
  // nothing is rendered.
  if (isHost || raffle.mode !== 'prize' || raffle.status !== 'active' || asked.length === 0) {
    return null
  }
  // Both the prize data and the account may be absent. The sentence with the host's phone is then
  // left out, and the rest of the notice stands without it.
  const phone = raffle.prizeMeta?.bankingInfo?.phone
  return (
    <Notice tone="warning" title={`Sin aprobar: ${asked.join(', ')}`}>
      Si ya enviaste tu solicitud, falta que {raffle.hostUsername} la apruebe.
      {phone && <ContactText text={` ¿Tarda? Su teléfono: ${phone}`} />}
    </Notice>
  )
}

/**
 * A component of its own so that the ticking clock re-renders this span and not the whole header
 * with its tools.
 */
function Countdown({ to }: { to: string }) {
  const now = useNow(1000)
  // The draw date is converted by timeHere before the subtraction, so both sides are on the
  // viewer's clock. With a draw 90,000 ms ahead, formatTimeToDraw receives 90000, and the value
  // turns negative once the moment has passed.
  return (
    <span>
      Sorteo en <b>{formatTimeToDraw(timeHere(to) - now)}</b>
    </span>
  )
}
