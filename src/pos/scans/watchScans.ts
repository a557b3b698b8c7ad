/** A wireless scanner stumbles a little; nobody types four keys and Enter at this pace. */
const MOST_GAP_MS = 50
/** Three digits and Enter lie in one row of a keypad, where a hand can roll over them. */
const CODE = /^(?=.*\d).{4,}$/

type Key = Pick<KeyboardEvent, 'key' | 'timeStamp' | 'repeat'>

/** Takes one key after another, and tells the code that a scanner's Enter ends. */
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

/** What gives a field back the text and the selection that it has now. */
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
    // By its prototype, or React would take the text for its own and not hear of it.
    Reflect.set(Object.getPrototypeOf(field), 'value', value, field)
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }))
    // A date has no selection.
    if (typeof start === 'number') (field as HTMLInputElement).setSelectionRange(start, end!)
  }
}

/** Who takes the codes; the last one lies on top, as a quote does over the sale. */
const takers: ((code: string) => void)[] = []

/**
 * A barcode scanner types wherever the cursor stands: into an amount, or on a button that its Enter would
 * press. Known by its pace, it changes no field and presses nothing; its code goes to `onScan`.
 */
export function watchScans(onScan: (code: string) => void): () => void {
  const read = codeReader()
  let giveBack: (() => void) | undefined
  const onKey = (event: KeyboardEvent) => {
    // A browser that fills in a password tells of keys without a name.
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
  // The first key may lead to another field than it was pressed in.
  window.addEventListener('beforeinput', ({ target }) => (giveBack ??= keeperOf(target)), options)
  return () => {
    listening.abort()
    takers.splice(takers.indexOf(onScan), 1)
  }
}
