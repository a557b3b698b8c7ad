import {
  createContext,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useSyncExternalStore,
} from 'react'
import { createListeners } from '@/ui/listeners'

/** Takes over the phone's Back: each press calls `onPress`. The returned function ends that. */
export type BackKey = (onPress: () => void) => () => void

declare const CloseWatcher: undefined | (new () => EventTarget & { destroy: () => void })

/**
 * The Back of phones whose browser asks the page first. Other browsers only move in the history.
 */
const watchedBackKey: BackKey = (onPress) => {
  if (typeof CloseWatcher === 'undefined') return () => undefined
  // A watcher reports Escape too, which the layers handle themselves.
  let isEscape = false
  const noteKey = ({ key }: KeyboardEvent) => {
    isEscape = key === 'Escape'
    setTimeout(() => (isEscape = false))
  }
  const watch = () => {
    const next = new CloseWatcher()
    next.addEventListener('close', () => {
      // A watcher reports only one press.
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
  /** It lies beside the page, which stays in use and keeps Back to itself. */
  isBeside: boolean
}
/** Everything open over the page, the topmost last. */
let layers: Layer[] = []
const changes = createListeners()
let lastAnswered: Event | undefined

/** Those that hide the page, the topmost last. */
export const hidingLayers = () => layers.filter(({ isBeside }) => !isBeside)

/** The layer that Back closes. */
export const topLayer = () => hidingLayers().at(-1)

/** The id of the dialog around a component; empty on the page itself. */
export const LayerId = createContext('')

/** Whether another layer covers this one. */
export const useIsCovered = (id: string): boolean =>
  useSyncExternalStore(changes.watch, () => {
    const place = layers.findIndex((layer) => layer.id === id)
    const isThere = place >= 0 || id === ''
    return isThere && layers.slice(place + 1).some(({ isBeside }) => !isBeside)
  })

/** Whether the page or dialog around this component is covered, for example by the chat. */
export const useIsHidden = (): boolean => useIsCovered(useContext(LayerId))

/** For Telegram and the Android application, which have a Back of their own. */
export function replaceBackKey(otherKey: BackKey): void {
  backKey = otherKey
}

/**
 * Makes the phone's Back close the topmost layer, without a step in the history. The returned
 * function closes this layer by a key or press, if it is the topmost: one press closes one layer.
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

/** `useCloseRequests` for a layer of our own, where no library listens to Escape. */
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

/** Puts a new layer on top; a known one keeps its place. */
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

/** Notices lie over every layer: a press on one closes none. */
const isForNotice = ({ type, target }: Event) =>
  type !== 'keydown' && target instanceof Element && target.closest('[data-notice]') !== null

function claim(id: string, event: Event): boolean {
  if (layers.at(-1)?.id !== id || event === lastAnswered || isForNotice(event)) return false
  lastAnswered = event
  return true
}
