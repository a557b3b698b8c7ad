/** Sooner, nobody has closed a camera. */
const AT_ONCE_MS = 1000

/**
 * The `ref` of a file input. Where a phone's owner has refused the browser its camera, a press on one with
 * `capture` does nothing: it opens their photos instead. Elsewhere than on phones, inputs have none.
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
