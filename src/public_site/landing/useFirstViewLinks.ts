import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { firstView } from '../firstView'

export const gently = (): ScrollBehavior => (prefersNoMotion() ? 'instant' : 'smooth')

/**
 * Lets the first view's links work without a page load. They are plain links, which work before
 * scripts have loaded.
 */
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
  // Scrolls to a section that was asked for before it existed.
  useEffect(() => scrollToPlace(window.location.hash), [])
}

function scrollToPlace(hash: string): void {
  document.getElementById(hash.slice(1))?.scrollIntoView({ behavior: gently() })
}
