import { type NavigateOptions, useNavigate } from 'react-router'
import { useIsHere } from './useIsHere'

/** Navigates after a slow write, unless its user has left the screen meanwhile. */
export function useLeadOn(): (path: string, options?: NavigateOptions) => void {
  const navigate = useNavigate()
  const isHere = useIsHere()
  return (path, options) => {
    if (isHere()) void navigate(path, options)
  }
}
