import {
  createContext,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useSyncExternalStore,
} from 'react'
import { createListeners } from '@/ui/listeners'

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
let releaseBackKey: (() => void) | undefined

interface Layer {
  id: string
  close: () => void
  /** It leaves the page in sight and in use, and so Back to the page. */
  isBeside: boolean
}
/** What lies over the page, the topmost last. */
let layers: Layer[] = []
const changes = createListeners()
let lastAnswered: Event | undefined

/** The one that Back closes. */
export const topLayer = () => layers.findLast(({ isBeside }) => !isBeside)

let leaveTour: (() => void) | undefined

/** Has `leave` end the tour then. */
export function endTourWhenCalled(leave: () => void): () => void {
  leaveTour = leave
  return () => (leaveTour = undefined)
}

const uncovering = createListeners()

/** Hears that nothing may go on hiding the page: what waits below a dialog would show once that is closed. */
export const watchUncovering = uncovering.watch

let onNextPage: ((uncover: () => void) => void) | undefined

/**
 * For a page that was asked for outside of what lies over the present one: `onHidden` hears if anything
 * still hides the next page, and how to close it.
 */
export function watchNextPage(onHidden: (uncover: () => void) => void): void {
  // It lies over every layer.
  leaveTour?.()
  onNextPage = onHidden
}

/** Each page that shows is told here, before it opens anything itself. */
export function notePage(): void {
  const hiding = layers.filter(({ isBeside }) => !isBeside)
  if (hiding.length > 0) {
    onNextPage?.(() => {
      uncovering.tell()
      hiding.toReversed().forEach((layer) => layer.close())
    })
  }
  onNextPage = undefined
}

/** The dialog that something stands in; none for the page. */
export const LayerId = createContext('')

/** Whether something lies over this layer and hides it. */
export const useIsCovered = (id: string): boolean =>
  useSyncExternalStore(changes.watch, () => {
    const place = layers.findIndex((layer) => layer.id === id)
    const isThere = place >= 0 || id === ''
    return isThere && layers.slice(place + 1).some(({ isBeside }) => !isBeside)
  })

/** Whether the page or dialog that this stands in is hidden, as by the chat. */
export const useIsHidden = (): boolean => useIsCovered(useContext(LayerId))

/** For a shell that has a back key of its own. */
export function replaceBackKey(otherKey: BackKey): void {
  backKey = otherKey
}

/**
 * Makes the phone's Back close the layer on top, without a step in the history. What it gives closes this
 * layer by a key or a press, if that is meant for it: one closes one layer, the topmost.
 */
export function useCloseRequests(
  isOpen: boolean,
  onClose: () => void,
  { id: givenId, isBeside = false }: { id?: string; isBeside?: boolean } = {},
): (event: Event) => void {
  const ownId = useId()
  const id = givenId ?? ownId
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (isOpen) putLayer({ id, close: () => close(), isBeside })
  }, [isOpen, id, isBeside])
  useEffect(() => () => setLayers(layers.filter((layer) => layer.id !== id)), [isOpen, id])
  return (event) => {
    if (claim(id, event)) onClose()
  }
}

/** The same for a layer of our own, of which no library hears Escape. */
export function useOwnLayer(isOpen: boolean, onClose: () => void): void {
  const closeBy = useCloseRequests(isOpen, onClose)
  const hearKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape') closeBy(event)
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => hearKey(event)
    window.addEventListener('keydown', listener, true)
    return () => window.removeEventListener('keydown', listener, true)
  }, [])
}

/** On top, unless it lies there already. */
function putLayer(layer: Layer): void {
  const isKnown = layers.some(({ id }) => id === layer.id)
  setLayers(isKnown ? layers.map((one) => (one.id === layer.id ? layer : one)) : [...layers, layer])
}

function setLayers(next: Layer[]): void {
  layers = next
  if (topLayer()) releaseBackKey ??= backKey(() => topLayer()?.close())
  else {
    releaseBackKey?.()
    releaseBackKey = undefined
  }
  changes.tell()
}

/** Notices lie over every layer: a press on one leaves them all as they are. */
const isForNotice = ({ type, target }: Event) =>
  type !== 'keydown' && target instanceof Element && target.closest('[data-notice]') !== null

function claim(id: string, event: Event): boolean {
  if (layers.at(-1)?.id !== id || event === lastAnswered || isForNotice(event)) return false
  lastAnswered = event
  return true
}
