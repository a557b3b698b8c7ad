import { useEffect, useEffectEvent, useId } from 'react'

/** Tells of presses of Back, which then leave the page alone, until what it returns is called. */
export type BackKey = (onPress: () => void) => () => void

declare const CloseWatcher: undefined | (new () => EventTarget & { destroy: () => void })

/** Of a phone whose browser asks the page first. All others only move in the history. */
const watchedBackKey: BackKey = (onPress) => {
  if (typeof CloseWatcher === 'undefined') return () => undefined
  // A watcher hears Escape too, which the layers answer themselves.
  let isEscape = false
  const noteKey = ({ key }: KeyboardEvent) => {
    isEscape = key === 'Escape'
    setTimeout(() => (isEscape = false))
  }
  const watch = () => {
    const next = new CloseWatcher()
    next.addEventListener('close', () => {
      // Each serves once.
      watcher = watch()
      if (!isEscape) onPress()
    })
    return next
  }
  let watcher = watch()
  window.addEventListener('keydown', noteKey, true)
  return () => {
    watcher.destroy()
    window.removeEventListener('keydown', noteKey, true)
  }
}

let backKey = watchedBackKey
let releaseBackKey: () => void
/** What lies over the page, the topmost last. */
let layers: { id: string; close: () => void }[] = []
let lastAnswered: Event | undefined

export const topLayer = () => layers.at(-1)

/** For a shell that has a back key of its own. */
export function replaceBackKey(otherKey: BackKey): void {
  backKey = otherKey
}

/**
 * Makes the phone's Back close the layer on top, without a step in the history. Gives the test of
 * whether a key or press is meant for this layer: one closes one layer, the topmost.
 */
export function useCloseRequests(isOpen: boolean, onBack: () => void): (event: Event) => boolean {
  const id = useId()
  const close = useEffectEvent(onBack)
  useEffect(() => (isOpen ? addLayer(id, () => close()) : undefined), [isOpen, id])
  return (event) => claim(id, event)
}

function addLayer(id: string, close: () => void): () => void {
  if (layers.length === 0) releaseBackKey = backKey(() => topLayer()?.close())
  layers = [...layers, { id, close }]
  return () => {
    layers = layers.filter((layer) => layer.id !== id)
    if (layers.length === 0) releaseBackKey()
  }
}

function claim(id: string, event: Event): boolean {
  if (topLayer()?.id !== id || event === lastAnswered) return false
  lastAnswered = event
  return true
}
