import { useNavigate } from 'react-router'
import { formatCountdown, useTimeLeft } from '@/core/dates/countdown'
import { useAuth } from '@/core/session/session'
import { Docked } from '@/ui/Dock'
import { NavigationButton } from './Navigation'
import { type LeftRoom, useBingoReturn } from './useBingoReturn'

function ReturnLink({
  room,
  label,
  title,
  onPress,
}: {
  room: LeftRoom
  label: string
  title?: string
  onPress: () => void
}) {
  const left = useTimeLeft(room.endsAt)
  return (
    <button
      type="button"
      title={title}
      onClick={onPress}
      className="relative flex-auto after:absolute after:inset-x-0 after:-inset-y-1.25 hover:underline"
    >
      {label} #{room.code} <span className="font-normal">{formatCountdown(left)}</span>
    </button>
  )
}

/** The buttons back to a bingo room that was left. They look quiet beside the page's own. */
export function BingoReturnButton() {
  const navigate = useNavigate()
  const room = useBingoReturn(useAuth().user?.id)
  if (!room) return null
  const goBack = () => void navigate(room.path)
  return (
    <Docked at="above">
      <div className="flex min-h-9 divide-x divide-line rounded-full border border-line bg-raised text-note font-semibold">
        <ReturnLink room={room} label="Volver a la sala" onPress={goBack} />
        <ReturnLink room={room} label="Volver" title="Volver a la sala" onPress={goBack} />
      </div>
    </Docked>
  )
}

/**
 * The way back while another game is played: its table needs all the room, so this is in the bar.
 */
export function BingoReturnEntry() {
  const room = useBingoReturn(useAuth().user?.id)
  return room && <Entry key={room.code} room={room} />
}

function Entry({ room: { code, path, endsAt } }: { room: LeftRoom }) {
  const navigate = useNavigate()
  return (
    <NavigationButton
      label={formatCountdown(useTimeLeft(endsAt))}
      title={`Volver a la sala #${code}`}
      icon="🎱"
      onClick={() => void navigate(path)}
    />
  )
}
