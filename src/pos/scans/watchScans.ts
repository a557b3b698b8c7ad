/** A wireless scanner pauses up to this long between two keys. Nobody types four keys and Enter as fast. */
const MOST_GAP_MS = 50
/** A code has at least four characters: on a keypad a hand can roll over three digits and Enter. */
const CODE = /^(?=.*\d).{4,}$/

type Key = Pick<KeyboardEvent, 'key' | 'timeStamp' | 'repeat'>

/** Takes one key after another, and returns the code when a scanner's Enter ends it. */
export function codeReader() {
  let typed = ''
  let lastAt = -Infinity
  return ({ key, timeStamp, repeat }: Key) => {
    const before = repeat || timeStamp - lastAt > MOST_GAP_MS ? '' : typed
    lastAt = timeStamp
    if (key === 'Shift') typed = before
    else typed = key.length === 1 ? before + key : ''
    return { isFirst: before === '', code: key === 'Enter' && CODE.test(before) ? before : null }
  }
}

/** Returns a function that restores the field's present text and selection. */
function keeperOf(field: EventTarget | null): (() => void) | undefined {
  const isField =
    field instanceof HTMLInputElement ||
    field instanceof HTMLTextAreaElement ||
    field instanceof HTMLSelectElement
  if (!isField) return undefined
  const { value } = field
  const [start, end] = 'selectionStart' in field ? [field.selectionStart, field.selectionEnd] : []
  return () => {
    if (field.value === value) return
    // Set by the prototype: React doesn't notice a value that is set on the field itself.
    Reflect.set(Object.getPrototypeOf(field), 'value', value, field)
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }))
    // A date field has no selection.
    if (typeof start === 'number') (field as HTMLInputElement).setSelectionRange(start, end!)
  }
}

/** The receivers of codes. Only the last one gets them: an open quote lies over the sale. */
const takers: ((code: string) => void)[] = []

/**
 * A barcode scanner types wherever the focus is, and its Enter presses buttons. Its keys are
 * known by their pace: they change no field and press nothing, and the code goes to `onScan`.
 */
export function watchScans(onScan: (code: string) => void): () => void {
  const read = codeReader()
  let giveBack: (() => void) | undefined
  const onKey = (event: KeyboardEvent) => {
    // A browser that fills in a password reports keys without a name.
    if (!event.isTrusted || !event.key) return
    const { isFirst, code } = read(event)
    if (isFirst) giveBack = undefined
    giveBack ??= keeperOf(event.target)
    if (code === null || takers.at(-1) !== onScan) return
    event.preventDefault()
    event.stopImmediatePropagation()
    giveBack?.()
    onScan(code)
  }
  takers.push(onScan)
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('keydown', onKey, options)
  // The first key may move the focus to another field.
  window.addEventListener('beforeinput', ({ target }) => (giveBack ??= keeperOf(target)), options)
  return () => {
    listening.abort()
    takers.splice(takers.indexOf(onScan), 1)
  }
}
