import { useNavigate } from 'react-router'
import { formatCountdown, useTimeLeft } from '@/core/dates/countdown'
import { buttonClass } from '@/ui/Button'
import { Docked } from '@/ui/Dock'
import type { BingoReturn } from './useBingoReturn'

function ReturnLink({
  room,
  label,
  title,
  onPress,
}: {
  room: BingoReturn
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
      className={buttonClass({ size: 'small' })}
    >
      {label} #{room.code} <span className="font-normal">{formatCountdown(left)}</span>
    </button>
  )
}

/** The way back into a bingo room that was left, as a floating button and as a lasting notice. */
export function BingoReturnButton({ room }: { room: BingoReturn }) {
  const navigate = useNavigate()
  const goBack = () => void navigate(room.path)
  return (
    <>
      <Docked at="above">
        <ReturnLink room={room} label="Volver a la sala" onPress={goBack} />
      </Docked>
      <Docked at="end">
        <ReturnLink room={room} label="Volver" title="Volver a la sala" onPress={goBack} />
      </Docked>
    </>
  )
}
