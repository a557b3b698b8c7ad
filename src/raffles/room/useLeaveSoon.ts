import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'

/** Leaves for the raffles once a toast could be read. Who has gone elsewhere by then stays there. */
export function useLeaveSoon(): (afterMs: number) => void {
  const navigate = useNavigate()
  const [delay, setDelay] = useState<number>()
  const leave = useEffectEvent(() => void navigate(paths.raffles, { replace: true }))
  useEffect(() => {
    if (delay === undefined) return
    const timer = setTimeout(() => leave(), delay)
    return () => clearTimeout(timer)
  }, [delay])
  return setDelay
}
