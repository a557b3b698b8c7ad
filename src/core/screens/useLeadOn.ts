import { type NavigateOptions, useNavigate } from 'react-router'
import { useIsHere } from './useIsHere'

/** The way on after a slow write. Whoever has left its screen stays where they are. */
export function useLeadOn(): (path: string, options?: NavigateOptions) => void {
  const navigate = useNavigate()
  const isHere = useIsHere()
  return (path, options) => {
    if (isHere()) void navigate(path, options)
  }
}
