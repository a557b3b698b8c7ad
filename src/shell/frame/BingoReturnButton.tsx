import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { toast } from 'sonner'
import { formatCountdown, useTimeLeft } from '@/core/countdown'
import { buttonClass } from '@/ui/Button'
import type { BingoReturn } from './useBingoReturn'

function ReturnLink({
  room,
  label,
  title,
  isWide,
  onPress,
}: {
  room: BingoReturn
  label: string
  title?: string
  isWide?: boolean
  onPress: () => void
}) {
  const left = useTimeLeft(room.endsAt)
  return (
    <button
      type="button"
      title={title}
      onClick={onPress}
      className={buttonClass({ size: 'small', isWide })}
    >
      {label} #{room.code} <span className="font-normal">{formatCountdown(left)}</span>
    </button>
  )
}

/** The way back into a bingo room that was left, as a floating button and as a lasting toast. */
export function BingoReturnButton({ room }: { room: BingoReturn }) {
  const navigate = useNavigate()
  const toastId = `bingo-grace-${room.code}`
  const goBack = () => {
    toast.dismiss(toastId)
    void navigate(room.path)
  }

  const showToast = useEffectEvent(() => {
    toast(<ReturnLink isWide room={room} label="Volver a la sala" onPress={goBack} />, {
      id: toastId,
      duration: Infinity,
      position: 'bottom-center',
      classNames: { content: 'flex-1' },
    })
  })
  useEffect(() => {
    showToast()
    return () => void toast.dismiss(toastId)
  }, [toastId])

  return <ReturnLink room={room} label="Volver" title="Volver a la sala" onPress={goBack} />
}
