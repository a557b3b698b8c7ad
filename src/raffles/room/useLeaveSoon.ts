import { useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { useTimeout } from '@/ui/useTimeout'

/**
 * Goes to the list of raffles after a delay in which a toast can be read, unless the user has left
 * the page by then.
 */
export function useLeaveSoon(): (afterMs: number) => void {
  const navigate = useNavigate()
  const [delay, setDelay] = useState<number | null>(null)
  useTimeout(delay, () => void navigate(paths.raffles, { replace: true }))
  return setDelay
}
