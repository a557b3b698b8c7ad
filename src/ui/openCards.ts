/**
 * On a card or row that is `data-openable`, a press on its words or its picture opens it, as the control
 * marked `data-opener` does. So nothing has to lie over them. `cursor-pointer` makes iPhones send the click.
 */
export function openCardsFromAnywhere(): void {
  addEventListener('click', (event) => {
    const target = event.target as Element
    const opener = target.closest('[data-openable]')?.querySelector('[data-opener]')
    if (!opener || event.defaultPrevented || window.getSelection()?.toString()) return
    if (target.closest('a, button, input, label, select, textarea')) return
    // The second half of a double tap was aimed at what lay over the card, such as a dialog's "×".
    if (event.detail > 1) return
    // With Ctrl, a link opens in a new tab.
    opener.dispatchEvent(new MouseEvent('click', event))
  })
}
