/**
 * A `ref` for the box around the next buttons. It takes the focus if the last pressed button is
 * gone: otherwise the keyboard would start over at the top. Never for a button itself: a second
 * Enter would stake money.
 */
export function takeLostFocus(element: HTMLElement | null): void {
  if (document.activeElement?.matches('body, h1')) element?.focus({ preventScroll: true })
}
