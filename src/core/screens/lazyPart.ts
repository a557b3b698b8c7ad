import { type ComponentType, createElement, lazy, useState } from 'react'
import { loadCode } from './loadCode'
import { whenIdle } from './whenIdle'

const FAILURE_SHOWS_MS = 1000

export type LazyPart<Props extends object> = ReturnType<typeof lazyPart<Props>>

/**
 * A screen or dialog whose code loads when it is first shown, or earlier by `preload`: that waits
 * until the page is drawn, since each file that is asked for holds the picture up.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined
  const loadAndKeep = async () => (loaded = await load())
  const loadNow = () => loadCode(loadAndKeep)
  const loadInPlace = async () => {
    try {
      return { default: await loadNow() }
    } catch (error) {
      // React remembers a failure for good; whoever comes back to it later gets another try.
      setTimeout(() => (awaited = lazy(loadInPlace)), FAILURE_SHOWS_MS)
      throw error
    }
  }
  let awaited = lazy(loadInPlace)
  const bestKnown = () => loaded ?? (awaited as ComponentType<Props>)

  function Part(props: Props) {
    // Code that is here already shows at once: React would hold its spinner for a while.
    const [component] = useState(bestKnown)
    return createElement(component, props)
  }
  // A failure shows when the part itself asks for the code.
  const whenLoaded = () => loadAndKeep().catch(() => undefined)
  return Object.assign(Part, {
    loadNow,
    whenLoaded,
    preload: () => void whenIdle(() => void whenLoaded()),
  })
}
