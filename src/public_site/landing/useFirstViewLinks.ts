import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { firstView } from '../firstView'

export const gently = (): ScrollBehavior => (prefersNoMotion() ? 'instant' : 'smooth')

/** The first view's plain links work without scripts; from now on they need no page load. */
export function useFirstViewLinks(): void {
  const navigate = useNavigate()
  useEffect(() => {
    const follow = (event: MouseEvent) => {
      const href = (event.target as Element).closest('a')?.getAttribute('href')
      if (!href || event.ctrlKey || event.metaKey || event.shiftKey) return
      event.preventDefault()
      if (href.startsWith('#')) scrollToPlace(href)
      else void navigate(href)
    }
    firstView().addEventListener('click', follow)
    return () => firstView().removeEventListener('click', follow)
  }, [navigate])
  // Whoever asked for a section before it was there gets to it now.
  useEffect(() => scrollToPlace(window.location.hash), [])
}

function scrollToPlace(hash: string): void {
  document.getElementById(hash.slice(1))?.scrollIntoView({ behavior: gently() })
}
