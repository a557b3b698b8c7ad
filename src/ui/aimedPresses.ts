/** How long something new must have been in a place before a press there can be meant for it. */
const REST_MS = 500
/** The same for a control that sends, pays or deletes: it has to be read first. */
const WEIGHTY_REST_MS = 1000
/** Two taps of one thumb are no farther apart than this. */
const FINGER_PX = 32
const DOUBLE_TAP_MS = 400
const LOOK_MS = 100
/** A press so soon after an answer was aimed before anybody could read it, or see a new price. */
const GLANCE_MS = 300
/** After this time, the user has looked at the place again. */
const FORGOTTEN_MS = 30_000

const TAKES_PRESSES = 'a, button, input, select, textarea, label, summary, tr, [role], [tabindex]'
const RESTS = ':disabled, [aria-busy=true], label:has(:disabled)'
const TEXT_FIELDS = 'textarea, input:not([type=checkbox], [type=radio])'

interface Thing {
  element: Element
  /** A button's text and `value`, and whether a switch is on. */
  label: string
  /**
   * The same without what changes by itself, such as sums and countdowns, or by the user's press.
   */
  words: string
}

/** The place of the last press, and what has appeared there since. */
interface Spot {
  /** Undefined for a key, which presses what has the focus. */
  point?: { x: number; y: number }
  pressed?: Thing
  thing?: Thing
  pressedAt: number
  /** When something other than the pressed control appeared there. */
  cameAt: number
  /** Whether the pressed control is disabled until its answer comes. */
  isWaiting: boolean
  answeredAt: number
}

/** The clock of the events: on a busy phone, only that tells when a finger came down. */
const now = () => new Event('').timeStamp

let spot: Spot | undefined
/** When the current press began, or when the held key went down. */
let aimedAt = 0
let isAimed = false
let isFinger = false
/** Whether a key is held down: its repeats aim at nothing new. */
let isHeld = false
let looking: ReturnType<typeof setInterval> | undefined

function describe(element: Element): Thing {
  const isOn = element.matches('[aria-pressed=true], :checked, label:has(:checked)')
  if (!element.matches('a, button')) return { element, label: String(isOn), words: '' }
  const value = element.getAttribute('value') ?? ''
  const text = element.ariaLabel ?? element.textContent
  return { element, label: value + text + isOn, words: value + text.replace(/\P{L}+/gu, '') }
}

/** The focused control; for a field its form's button, which Enter presses there. */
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
  // If the place stays empty, a finger presses what has appeared beside it.
  if (held && !held.element.isConnected) {
    at.thing = undefined
    at.cameAt = time
  }
  if (!element || element.matches(RESTS)) return
  // A disabled control lets a press through to the element around it.
  if (held && element !== held.element && element.contains(held.element)) return
  const thing = describe(element)
  const isSame =
    element === held?.element &&
    // Right after an answer any new text counts as a change, since it may be a new price.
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

/** Begins to watch the place of a press. */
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
  // Typing or moving the focus means that the user knows what is there.
  else if (!isPress) forget()
}

/** How long a new control must have been there before it takes a press. */
function restOf(target: Element, { point, pressed }: Spot): number {
  // After Enter in a field, such as a till's search, nothing has to rest: cashiers know what it brings up.
  const isTyping = !point && pressed?.element.matches('input')
  if (isTyping || target.closest('[data-quick]')) return 0
  return target.closest('[data-weighty]') ? WEIGHTY_REST_MS : REST_MS
}

function isStray(event: MouseEvent, at: Spot): boolean {
  const target = event.target as Element
  const { cameAt, pressedAt, answeredAt, thing, pressed } = at
  // The pressed control is still there, so its neighbour was there before too.
  const isBeside = thing?.element === pressed?.element && !thing?.element.contains(target)
  // Browsers count a mouse's clicks in `detail`, but not all taps of a finger.
  const doubleMs = event.detail > 1 ? REST_MS : isFinger ? DOUBLE_TAP_MS : 0
  const restMs = restOf(target, at)
  // Between the two taps the answer came: the second one would press "Comprar" again.
  const isSecondHalf =
    answeredAt > 0 &&
    (aimedAt < pressedAt + doubleMs ||
      (restMs === WEIGHTY_REST_MS && aimedAt < answeredAt + GLANCE_MS))
  // On a busy till `look` runs late, so `cameAt` may be too late: it doesn't count for what needs no rest.
  const isUnrested = (restMs > 0 || isHeld) && aimedAt < cameAt + restMs
  const isNew = !isBeside && (isUnrested || isSecondHalf)
  // A dialog that is closing takes no press.
  return isNew || target.closest('[data-closed]') !== null
}

/** A stray press doesn't move the focus either, for example out of a field that has just come up. */
function onMouseDown(event: MouseEvent): void {
  if (event.isTrusted && isAimed && spot && isStray(event, spot)) event.preventDefault()
}

function onClick(event: MouseEvent): void {
  // Presses by a program or a screen reader aren't aimed at a place.
  if (!event.isTrusted || !isAimed || !spot) return
  isAimed = false
  look(spot)
  if (isStray(event, spot)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  watch(spot.point && { x: event.clientX, y: event.clientY })
  // Looks at once: an answer may come before the next regular look.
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
  // An Enter without a click, as in a chat, doesn't count as the aim of a screen reader's click.
  addEventListener('keyup', () => setTimeout(() => (isAimed = false)), options)
  addEventListener('mousedown', onMouseDown, true)
  addEventListener('click', onClick, true)
  // A user who fills in a field, even by pasting or a password manager, has seen what is there.
  const onInput = ({ target }: Event) => {
    if (target instanceof Element && target.matches(TEXT_FIELDS)) forget()
  }
  addEventListener('input', onInput, options)
  // A user who scrolls has moved the new things there.
  for (const scrolling of ['wheel', 'pointercancel']) addEventListener(scrolling, forget, options)
}
