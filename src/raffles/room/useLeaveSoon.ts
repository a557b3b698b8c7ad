import { useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { useTimeout } from '@/ui/useTimeout'

/** Leaves for the raffles once a toast could be read. Who has gone elsewhere by then stays there. */
export function useLeaveSoon(): (afterMs: number) => void {
  const navigate = useNavigate()
  const [delay, setDelay] = useState<number | null>(null)
  useTimeout(delay, () => void navigate(paths.raffles, { replace: true }))
  return setDelay
}
