/**
 * A ref for what holds the next buttons. The last one pressed is gone by then, and the keyboard
 * would start over at the top of the page, or at the title of one that has just opened. Never for a
 * button: a second Enter would stake money.
 */
export function takeLostFocus(element: HTMLElement | null): void {
  if (document.activeElement?.matches('body, h1')) element?.focus({ preventScroll: true })
}
