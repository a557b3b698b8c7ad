import { ArrowLeft, CircleHelp, CreditCard, Users } from 'lucide-react'
import { useNavigate } from 'react-router'
import { useNow } from '@/core/dates/countdown'
import { formatCount } from '@/core/format'
import { Badge, Notice, type Tone } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'
import type { RaffleStatus } from '../records'
import type { RoomPile } from './dialogs'
import { EndingButtons } from './EndingButtons'
import { ShareMenu } from './ShareMenu'
import { formatRelativeTime, formatTimeToDraw } from './texts'
import { useEndings } from './useEndings'
import type { Room } from './useRaffleRoom'
import { useWayBack } from './useWayBack'

const BADGES: Partial<Record<RaffleStatus, [Tone, string]>> = {
  active: ['good', 'ACTIVA'],
  pending: ['warning', 'PENDIENTE'],
  finished: ['bad', 'FINALIZADA'],
}

export function RoomHeader({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const { raffle, isHost, sold } = room
  const navigate = useNavigate()
  const back = useWayBack()
  const endings = useEndings(raffle)
  const badge = BADGES[raffle.status]
  const isOver = raffle.status === 'finished' || raffle.status === 'cancelled'
  const showsRequests = dialogs.isOpen('participants')
  return (
    <header className="grid grid-cols-1 gap-2">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
        <IconButton
          label={back.label}
          icon={<ArrowLeft />}
          onClick={() => void navigate(back.to)}
        />
        <div className="flex min-w-40 flex-1 flex-wrap items-center gap-x-3 gap-y-0.5 sm:min-w-72">
          <h1 className="text-[1.25rem] leading-tight font-extrabold tracking-tight wrap-anywhere md:text-title">
            {raffle.name}
          </h1>
          {badge && <Badge tone={badge[0]}>{badge[1]}</Badge>}
        </div>
        <div className="ml-auto flex flex-wrap items-center justify-end gap-1.5 sm:gap-2">
          <IconButton
            label="Cómo funciona esta rifa"
            icon={<CircleHelp />}
            onClick={() => dialogs.openOver('help')}
          />
          {!isOver && <EndingButtons room={room} endings={endings} />}
          <ShareMenu room={room} />
          {isHost && raffle.mode === 'prize' && (
            <>
              <IconButton
                label="Participantes"
                icon={<Users />}
                aria-pressed={showsRequests}
                onClick={() =>
                  showsRequests ? dialogs.close('participants') : dialogs.open('participants')
                }
              />
              <IconButton
                label="Datos de pago del anfitrión"
                icon={<CreditCard />}
                onClick={() => dialogs.openOver('account')}
              />
            </>
          )}
        </div>
      </div>
      {raffle.description && <p className="wrap-anywhere text-soft">{raffle.description}</p>}
      <p className="flex flex-wrap gap-x-3 text-note text-soft [&_b]:text-ink">
        <span>
          Creada <span className="lowercase">{formatRelativeTime(raffle.createdAt)}</span>
        </span>
        <span>{formatCount(sold)} participantes</span>
        <span>
          Código: <b>{raffle.code}</b>
        </span>
        {raffle.drawMode === 'scheduled' && raffle.scheduledDrawAt && !isOver && (
          <Countdown to={raffle.scheduledDrawAt} />
        )}
      </p>
      {raffle.status === 'cancelled' && <Notice tone="bad" title="Rifa cancelada" />}
    </header>
  )
}

function Countdown({ to }: { to: string }) {
  const now = useNow(1000)
  return (
    <span>
      Sorteo en <b>{formatTimeToDraw(Date.parse(to) - now)}</b>
    </span>
  )
}
