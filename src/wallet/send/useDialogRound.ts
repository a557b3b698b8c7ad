import { useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'

interface HostedDialog {
  isOpen: boolean
  onClose: () => void
  onBack?: () => void
}

/**
 * Keeps the entries of a dialog that is only hidden, and empties one that was left at its next
 * opening. The component that holds the entries needs `key`.
 */
export function useDialogRound({ isOpen, onClose, onBack }: HostedDialog) {
  const navigate = useNavigate()
  const [round, setRound] = useState({ key: 0, isOver: false })
  if (isOpen && round.isOver) setRound({ key: round.key + 1, isOver: false })
  const lastLeft = useRef(-1)

  const leave = () => {
    // A late answer to the former round must not close the next one.
    if (lastLeft.current >= round.key) return
    lastLeft.current = round.key
    setRound({ key: round.key, isOver: true })
    onClose()
  }
  const goBack =
    onBack ??
    (() => {
      leave()
      void navigate(paths.wallet({ tab: 'fires' }))
    })
  return { key: round.key, leave, goBack }
}
