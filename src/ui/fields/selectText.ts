const keepSelection = (event: Event) => event.preventDefault()

/**
 * For a field's `onFocus`: the first key then replaces the whole text. In Safari the end of the press
 * that gave the focus would take the selection back, and a 3 typed over a 1 make 31.
 */
export function selectText({ target }: { target: HTMLInputElement | HTMLTextAreaElement }): void {
  target.select()
  target.addEventListener('mouseup', keepSelection, { once: true })
}
