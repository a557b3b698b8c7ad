import { useEffect, useEffectEvent } from 'react'
import { toast } from '@/ui/overlays/toast'
import { useOutbox } from '../messages/useOutbox'
import type { SocketLines } from '../messages/useSocketLines'

const TEXT = 'Tu mensaje del viaje no llegó.'

/** In place of the closed chat: somebody waits at the door for a line that never arrived. */
export function LostRideLine({
  requestId,
  chat,
  onOpen,
}: {
  requestId: string
  chat: SocketLines
  onOpen: () => void
}) {
  const { waiting } = useOutbox('transport', { requestId }, chat)
  const lostId = waiting.findLast(({ isLost }) => isLost)?.id
  const open = useEffectEvent(onOpen)
  useEffect(() => {
    if (!lostId) return
    toast.error(TEXT, { duration: 30_000, action: { label: 'Ver', onClick: () => open() } })
    return () => toast.dismiss(TEXT)
  }, [lostId])
  return null
}
