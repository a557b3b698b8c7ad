/** A camera that is cancelled sooner than this has never opened. */
const AT_ONCE_MS = 1000

/**
 * A `ref` for a file input with `capture`. If the phone's user has denied the browser its camera, a
 * press does nothing: this opens the photos instead.
 */
export function photosInstead(input: HTMLInputElement | null) {
  if (!input?.capture) return
  let pressedAt = -Infinity
  const press = ({ timeStamp }: Event) => void (pressedAt = timeStamp)
  const miss = ({ timeStamp }: Event) => {
    if (!input.capture || timeStamp - pressedAt > AT_ONCE_MS) return
    input.removeAttribute('capture')
    input.click()
  }
  input.addEventListener('click', press)
  input.addEventListener('cancel', miss)
  return () => {
    input.removeEventListener('click', press)
    input.removeEventListener('cancel', miss)
  }
}
