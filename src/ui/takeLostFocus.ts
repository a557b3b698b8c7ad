/**
 * A ref for what holds the next buttons. The last one pressed is gone by then, and the keyboard
 * would start over at the top of the page. Never for a button: a second Enter would stake money.
 */
export function takeLostFocus(element: HTMLElement | null): void {
  if (document.activeElement === document.body) element?.focus({ preventScroll: true })
}
