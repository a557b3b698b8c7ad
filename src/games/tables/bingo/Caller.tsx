import { useState } from 'react'
import { useSocket } from '@/core/net/socket'
import { Button } from '@/ui/Button'
import { useTimeout } from '@/ui/useTimeout'
import { useIntents } from './useBingoRoom'

const PAUSE_MS = 2000

/**
 * The host's controls. They are off without a connection: the socket keeps a draw, and sends it
 * much later.
 */
export function Caller({ code, isAuto }: { code: string; isAuto: boolean }) {
  const { connected } = useSocket()
  const send = useIntents(code)
  const [isCalling, setIsCalling] = useState(false)
  useTimeout(isCalling ? PAUSE_MS : null, () => setIsCalling(false))

  const isResting = isAuto || isCalling || !connected
  return (
    <div className="flex items-center justify-between gap-3">
      <Button
        look={isAuto ? 'danger' : 'quiet'}
        disabled={!connected}
        onClick={() => send('toggle_auto_call', { enabled: !isAuto })}
      >
        {isAuto ? '⏸ Detener Auto' : '▶ Auto-Canto'}
      </Button>
      <button
        type="button"
        title="Cantar Número"
        aria-label="Cantar Número"
        // Not `disabled`, so that it keeps the keyboard's focus between two numbers.
        aria-disabled={isResting}
        className="bingo-gold size-14 rounded-full text-title aria-disabled:cursor-default aria-disabled:opacity-50"
        onClick={() => {
          if (isResting) return
          setIsCalling(true)
          send('call_number', { isAuto: false })
        }}
      >
        {isCalling ? '⏳' : '🎲'}
      </button>
    </div>
  )
}
