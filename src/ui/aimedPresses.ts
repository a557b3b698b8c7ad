import { endRests, refuseWhileResting, rest, REST_MS } from './resting'

/** Two taps of one thumb are no farther apart than this. */
const FINGER_PX = 32
/** After this time, the user has looked at the place again. */
const WATCH_MS = 10_000

export const CONTROLS = 'a, button, label, [role=menuitem], [role=option], [data-backdrop]'

type Found = Element | null | undefined

interface Press {
  at: number
  control: Element
  words: string
  /** The control was disabled until an answer came. */
  hasWaited: boolean
  /** Finds the controls that another press in the same place would reach. */
  find: () => Found[]
  /** All controls that have been there. */
  known: Set<Found>
}

let last: Press | undefined
let frame = 0
let settledAt = 0

/** A mouse hits a point, a finger its surroundings, too, and a key the control with the focus. */
function finderOf({ detail, pointerType, clientX, clientY }: PointerEvent): Press['find'] {
  if (detail === 0) return () => [document.querySelector('[data-weighty]:focus-visible')]
  const steps = pointerType === 'mouse' ? [0] : [-FINGER_PX, 0, FINGER_PX]
  const points = steps.flatMap((x) => steps.map((y) => [clientX + x, clientY + y] as const))
  return () => points.map((point) => document.elementFromPoint(...point)?.closest(CONTROLS))
}

/** What a control says. Its `value` changes where it stays, but now stands for the next row. */
const wordsOf = (control: Element) =>
  [
    control.textContent,
    control.ariaLabel,
    control.ariaPressed,
    control.getAttribute('value'),
  ].join()

function look(press: Press): void {
  const { control, known, hasWaited } = press
  for (const found of press.find()) {
    if (found && !known.has(found) && !isBeingScrolled(found)) rest(found)
    known.add(found)
  }
  if (control.matches(':disabled, [aria-busy=true]')) {
    press.hasWaited = true
    // The answer may come between the two halves of a double click.
    if (!hasWaited) rest(control, REST_MS)
  } else if (hasWaited || control.matches('[data-weighty]')) {
    const words = wordsOf(control)
    if (words !== press.words) rest(control)
    press.words = words
  }
}

/** Where each scroller was at its last `scroll` event, which comes a frame after the movement. */
const heardPlaces = new WeakMap<Element, number>()
const placeOf = ({ scrollLeft, scrollTop }: Element) => scrollLeft + scrollTop

function isBeingScrolled(control: Element): boolean {
  for (let at: Element | null = control; at; at = at.parentElement)
    if (placeOf(at) !== (heardPlaces.get(at) ?? 0)) return true
  return false
}

function onScroll({ target }: Event): void {
  if (last) look(last)
  const scroller = target instanceof Element ? target : document.documentElement
  heardPlaces.set(scroller, placeOf(scroller))
}

/** Looks with each frame while the page changes, and until all that slides in has arrived. */
function lookOn(): void {
  frame = 0
  if (!last || performance.now() > last.at + WATCH_MS) return endWatch()
  look(last)
  if (performance.now() < settledAt) frame = requestAnimationFrame(lookOn)
}

const changes = new MutationObserver(() => {
  settledAt = performance.now() + REST_MS
  frame ||= requestAnimationFrame(lookOn)
})

function watch(event: PointerEvent): void {
  const target = event.target as Element
  const control = target.closest(CONTROLS) ?? target
  const find = finderOf(event)
  // The focus may move to any control that is already there.
  const known = new Set<Found>(event.detail === 0 ? document.querySelectorAll(CONTROLS) : find())
  last = { at: performance.now(), control, words: wordsOf(control), hasWaited: false, find, known }
  const attributes = true
  changes.observe(document, { subtree: true, childList: true, characterData: true, attributes })
}

function endWatch(): void {
  last = undefined
  changes.disconnect()
}

/** A user who types or scrolls has seen what is there. */
function onOtherAct(): void {
  endWatch()
  endRests()
}

function onPress(event: MouseEvent): void {
  // The control may have come since the last frame.
  if (last) look(last)
  refuseWhileResting(event)
}

function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== 'Enter' && event.key !== ' ') return onOtherAct()
  // A held key presses once, but adds more than one line to a text.
  if (!event.repeat || event.key === ' ' || (event.target as Element).matches('textarea')) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * After a press, any other control that comes to lie in the same place rests for a moment. So does the
 * pressed control if an answer has changed its words. Otherwise the second of two taps would send, pay or
 * delete something that the user hasn't read.
 */
export function guardPresses(): void {
  const passive = { capture: true, passive: true }
  // A refused `mousedown` leaves the focus where it is, as in a field that has just opened.
  addEventListener('mousedown', onPress, true)
  addEventListener('click', onPress, true)
  addEventListener('click', (event) => event.isTrusted && watch(event), passive)
  addEventListener('keydown', onKeyDown, true)
  addEventListener('scroll', onScroll, passive)
  for (const name of ['beforeinput', 'wheel', 'pointercancel'])
    addEventListener(name, onOtherAct, passive)
}
