const keepSelection = (event: Event) => event.preventDefault()

/**
 * For a field's `onFocus`: selects the text, so that the first key replaces it. Safari would end
 * the selection with the same press, and a 3 typed over a 1 would make 31.
 */
export function selectText({ target }: { target: HTMLInputElement | HTMLTextAreaElement }): void {
  target.select()
  target.addEventListener('mouseup', keepSelection, { once: true })
}
