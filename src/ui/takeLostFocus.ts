/**
 * A `ref` for the box around the next buttons: it takes the focus if the last pressed button is
 * gone, as the keyboard would else start over at the top. Never for a button itself: a second Enter
 * would stake money.
 */
export function takeLostFocus(element: HTMLElement | null): void {
  if (document.activeElement?.matches('body, h1')) element?.focus({ preventScroll: true })
}
