import { CloudOff, SearchX } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { getBackendErrorMessage, isOutcomeUnknown, wasTurnedAway } from '@/core/net/failures'
import { Boundary, Drawn } from '@/ui/Boundary'
import { Button, buttonClass } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { hasFailed, type Read } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'

/**
 * Shows a room once it has been read, and keeps it when a later read fails. Before that it shows a
 * spinner, or the failure with the ways out. A room that can't be drawn counts as a failure too.
 * Its `key` must be the room's code.
 */
export function RoomGate<Room>({
  read,
  lobbyPath,
  loading = 'Cargando sala...',
  unknown,
  failure = 'No pudimos cargar la sala',
  children,
}: {
  read: Read<Room> & { failureReason: unknown }
  lobbyPath: string
  loading?: string
  /** The text for a refusal; by default the back end's own. */
  unknown?: string
  failure?: string
  children: (room: Room) => ReactNode
}) {
  // The last reason is held: each new try clears it, and the text flickers with the poll.
  const [reason, setReason] = useState<unknown>(null)
  if (read.failureReason && read.failureReason !== reason) setReason(read.failureReason)
  if (read.data) {
    return (
      <Boundary
        resetKey={read.data}
        fallback={() => (
          <NoRoom
            icon={<CloudOff />}
            title={failure}
            lobbyPath={lobbyPath}
            onRetry={() => window.location.reload()}
          />
        )}
      >
        <Drawn data={read.data} draw={children} />
      </Boundary>
    )
  }

  const isRefused = reason !== null && !isOutcomeUnknown(reason) && !wasTurnedAway(reason)
  const isUnknown = read.data === null || isRefused
  if (!isUnknown && !hasFailed(read)) {
    return (
      <div role="status" className="grid justify-items-center gap-3 py-24 text-soft">
        <Spinner className="size-8 text-accent" />
        {loading}
      </div>
    )
  }
  return (
    <NoRoom
      icon={isUnknown ? <SearchX /> : <CloudOff />}
      title={
        isUnknown ? (unknown ?? getBackendErrorMessage(reason, 'Sala no encontrada')) : failure
      }
      lobbyPath={lobbyPath}
      onRetry={() => void read.refetch()}
    >
      {isUnknown
        ? 'Revisa el código: puede que ya se haya cerrado.'
        : getBackendErrorMessage(reason) || 'Revisa tu conexión.'}
    </NoRoom>
  )
}

function NoRoom(props: {
  icon: ReactNode
  title: string
  lobbyPath: string
  onRetry: () => void
  children?: ReactNode
}) {
  return (
    <div role="alert" className="py-12">
      <EmptyState
        icon={props.icon}
        title={<h1 className="text-section">{props.title}</h1>}
        action={
          <div className="flex flex-wrap justify-center gap-3">
            <Button look="quiet" onClick={props.onRetry}>
              Reintentar
            </Button>
            <Link to={props.lobbyPath} className={buttonClass()}>
              Volver al Lobby
            </Link>
          </div>
        }
      >
        {props.children}
      </EmptyState>
    </div>
  )
}
