/** How long something new has to lie there before a press can have been meant for it. */
const REST_MS = 500
/** The same for what sends, pays or deletes, which has to be read first. */
const WEIGHTY_REST_MS = 1000
/** Two taps of one thumb lie this near to each other. */
const FINGER_PX = 32
const DOUBLE_TAP_MS = 400
const LOOK_MS = 100
/** A press so soon after an answer was aimed before anybody could read it, or see a new price. */
const GLANCE_MS = 300
/** Whoever presses again after so long has looked anew. */
const FORGOTTEN_MS = 30_000

const TAKES_PRESSES = 'a, button, input, select, textarea, label, summary, tr, [role], [tabindex]'
const RESTS = ':disabled, [aria-busy=true], label:has(:disabled)'
const TEXT_FIELDS = 'textarea, input:not([type=checkbox], [type=radio])'

interface Thing {
  element: Element
  /** What a button says, what it is for where only its `value` tells, and whether a switch is on. */
  label: string
  /** The same without running totals, seconds that count down, and what one switches oneself. */
  words: string
}

/** Where the last press fell, and what has lain there since. */
interface Spot {
  /** Undefined for a key, which presses what has the focus. */
  point?: { x: number; y: number }
  pressed?: Thing
  thing?: Thing
  pressedAt: number
  /** When something else than what was pressed came there. */
  cameAt: number
  /** The pressed button rests until an answer comes. */
  isWaiting: boolean
  answeredAt: number
}

/** By the clock of the events, which alone tells when a finger came down on a busy phone. */
const now = () => new Event('').timeStamp

let spot: Spot | undefined
/** When the press under way began, or the key that is held. */
let aimedAt = 0
let isAimed = false
let isFinger = false
/** Of a key that is held down; its repeats aim at nothing new. */
let isHeld = false
let looking: ReturnType<typeof setInterval> | undefined

function describe(element: Element): Thing {
  const isOn = element.matches('[aria-pressed=true], :checked, label:has(:checked)')
  if (!element.matches('a, button')) return { element, label: String(isOn), words: '' }
  const value = element.getAttribute('value') ?? ''
  const text = element.ariaLabel ?? element.textContent
  return { element, label: value + text + isOn, words: value + text.replace(/\P{L}+/gu, '') }
}

/** What Enter presses in a field is its form's button. */
function focused(): Element | null {
  const { activeElement } = document
  const form = activeElement instanceof HTMLInputElement && activeElement.form
  const isSubmit = (control: Element) => 'type' in control && control.type === 'submit'
  return (form && [...form.elements].find(isSubmit)) || activeElement
}

function look(at: Spot, time = now()): void {
  const { thing: held, pressed } = at
  const hit = at.point ? document.elementFromPoint(at.point.x, at.point.y) : focused()
  const element = hit?.closest(TAKES_PRESSES)
  at.isWaiting ||= held?.element.matches(RESTS) === true
  // Its place may stay empty: a finger is then led to what has come beside it.
  if (held && !held.element.isConnected) {
    at.thing = undefined
    at.cameAt = time
  }
  if (!element || element.matches(RESTS)) return
  // A button that rests lets the finger through to what holds it.
  if (held && element !== held.element && element.contains(held.element)) return
  const thing = describe(element)
  const isSame =
    element === held?.element &&
    // Nobody has agreed to the price that came with an answer, or just after it.
    (at.isWaiting || time < at.answeredAt + REST_MS
      ? thing.label === held.label
      : thing.words === held.words)
  if (!isSame) {
    const isBack = element === pressed?.element && thing.label === pressed.label
    // What the press itself has turned over, such as play and pause, isn't new to its user.
    const isTurned =
      element === held?.element &&
      !at.isWaiting &&
      at.answeredAt < 0 &&
      time < at.pressedAt + REST_MS
    at.cameAt = isBack ? -Infinity : isTurned ? at.pressedAt : time
  }
  at.thing = thing
  if (at.isWaiting) at.answeredAt = time
  at.isWaiting = false
}

function forget(): void {
  spot = undefined
  clearInterval(looking)
}

/** From now on something else may come to lie there. */
function watch(point: Spot['point']): void {
  forget()
  const seen: Spot = {
    point,
    pressedAt: aimedAt,
    cameAt: 0,
    isWaiting: false,
    answeredAt: -Infinity,
  }
  look(seen)
  spot = { ...seen, pressed: seen.thing, cameAt: -Infinity }
  looking = setInterval(() => {
    if (!spot || now() - aimedAt > FORGOTTEN_MS) forget()
    else look(spot)
  }, LOOK_MS)
}

function aim(event: UIEvent, point?: Spot['point']): void {
  aimedAt = event.timeStamp
  const last = spot?.point
  const isThere =
    spot &&
    (last && point ? Math.hypot(point.x - last.x, point.y - last.y) < FINGER_PX : last === point)
  if (isThere) look(spot!, aimedAt)
  else watch(point)
}

function onKeyDown(event: KeyboardEvent): void {
  if (!event.isTrusted) return
  const isTyped = (event.target as Element).matches('input, textarea')
  const isPress = event.key === 'Enter' || (event.key === ' ' && !isTyped)
  isAimed = isPress
  isHeld = event.repeat
  if (isPress && !event.repeat) aim(event)
  // Whoever types or moves the focus presses what they have come to.
  else if (!isPress) forget()
}

/** How long what is new must have lain there. */
function restOf(target: Element, { point, pressed }: Spot): number {
  // After Enter in a field, such as a till's search, nothing has to rest: cashiers know what it brings up.
  const isTyping = !point && pressed?.element.matches('input')
  if (isTyping || target.closest('[data-quick]')) return 0
  return target.closest('[data-weighty]') ? WEIGHTY_REST_MS : REST_MS
}

function isStray(event: MouseEvent, at: Spot): boolean {
  const target = event.target as Element
  const { cameAt, pressedAt, answeredAt, thing, pressed } = at
  // What was pressed is still there, so its neighbour on a dense board lay there all along.
  const isBeside = thing?.element === pressed?.element && !thing?.element.contains(target)
  // Browsers count a mouse's clicks, but not all of them a finger's.
  const doubleMs = event.detail > 1 ? REST_MS : isFinger ? DOUBLE_TAP_MS : 0
  const restMs = restOf(target, at)
  // The answer came between the halves of a double tap, and "Comprar" would buy again.
  const isSecondHalf =
    answeredAt > 0 &&
    (aimedAt < pressedAt + doubleMs ||
      (restMs === WEIGHTY_REST_MS && aimedAt < answeredAt + GLANCE_MS))
  // On a busy till `look` runs late, so `cameAt` may be too late: it doesn't count for what needs no rest.
  const isUnrested = (restMs > 0 || isHeld) && aimedAt < cameAt + restMs
  const isNew = !isBeside && (isUnrested || isSecondHalf)
  // A dialog that is on its way out takes none either.
  return isNew || target.closest('[data-closed]') !== null
}

/** A stray press doesn't move the focus either, for example out of a field that has just come up. */
function onMouseDown(event: MouseEvent): void {
  if (event.isTrusted && isAimed && spot && isStray(event, spot)) event.preventDefault()
}

function onClick(event: MouseEvent): void {
  // What a program clicks, or a screen reader, was aimed by nobody's finger.
  if (!event.isTrusted || !isAimed || !spot) return
  isAimed = false
  look(spot)
  if (isStray(event, spot)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  watch(spot.point && { x: event.clientX, y: event.clientY })
  // A quick answer would be here before the next look.
  setTimeout(() => spot && look(spot))
}

/**
 * A press counts only on what was there when it was aimed at. Otherwise, the second of two taps
 * would reach what an answer has just brought up in that place: the next row, or the next question.
 */
export function guardPresses(): void {
  const options = { capture: true, passive: true }
  addEventListener(
    'pointerdown',
    (event) => {
      if (!event.isTrusted) return
      isAimed = true
      isHeld = false
      isFinger = event.pointerType === 'touch'
      aim(event, { x: event.clientX, y: event.clientY })
    },
    options,
  )
  addEventListener('keydown', onKeyDown, options)
  // An Enter that clicked nothing, as in a chat, must not pass for the aim of a screen reader's click.
  addEventListener('keyup', () => setTimeout(() => (isAimed = false)), options)
  addEventListener('mousedown', onMouseDown, true)
  addEventListener('click', onClick, true)
  // Whoever fills a field, also by a paste or a password manager, has seen what stands there.
  const onInput = ({ target }: Event) => {
    if (target instanceof Element && target.matches(TEXT_FIELDS)) forget()
  }
  addEventListener('input', onInput, options)
  // Whoever scrolls has brought it there.
  for (const scrolling of ['wheel', 'pointercancel']) addEventListener(scrolling, forget, options)
}
