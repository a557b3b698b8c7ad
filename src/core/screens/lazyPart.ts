import { type ComponentType, createElement, lazy, useState } from 'react'
import { loadCode } from './loadCode'
import { whenIdle } from './whenIdle'

const FAILURE_SHOWS_MS = 1000

export type LazyPart<Props extends object> = ReturnType<typeof lazyPart<Props>>

/**
 * A screen or dialog whose code loads when it is first shown, or earlier by `preload`. That waits
 * until the page is drawn, because each further file would delay it.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined
  const loadAndKeep = async () => (loaded = await load())
  const loadNow = () => loadCode(loadAndKeep)
  const loadInPlace = async () => {
    try {
      return { default: await loadNow() }
    } catch (error) {
      // React remembers a failure forever: with a new part, the next visit tries again.
      setTimeout(() => (awaited = lazy(loadInPlace)), FAILURE_SHOWS_MS)
      throw error
    }
  }
  let awaited = lazy(loadInPlace)
  const bestKnown = () => loaded ?? (awaited as ComponentType<Props>)

  function Part(props: Props) {
    // Code that is loaded already shows at once: with `lazy`, React would first show its spinner.
    const [component] = useState(bestKnown)
    return createElement(component, props)
  }
  // A failure here is ignored: it shows when the part itself asks for the code.
  const whenLoaded = () => loadAndKeep().catch(() => undefined)
  return Object.assign(Part, {
    loadNow,
    whenLoaded,
    preload: () => void whenIdle(() => void whenLoaded()),
  })
}
