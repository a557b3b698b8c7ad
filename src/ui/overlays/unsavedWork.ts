const unsavedWork = (within: ParentNode | null) =>
  within?.querySelector<HTMLElement>('[data-unsaved]')

/** Whether something in this part of the page, such as a `Form`, would be lost with it. */
export const hasUnsavedWork = (within: ParentNode | null = document): boolean =>
  Boolean(unsavedWork(within))

/** The question is the browser's own: a navigation can't wait for the answer of a dialog. */
export const agreesToDropWork = (
  question = 'Tienes cambios sin guardar. ¿Salir y descartarlos?',
): boolean => window.confirm(question)

/** Whether this part of the page may go; asks first when unsaved work would go with it. */
export function mayLeave(within: ParentNode | null = document): boolean {
  const work = unsavedWork(within)
  return !work || agreesToDropWork(work.dataset.question)
}

let isPageGivenUp = false

/** Whoever works in the page has agreed to lose it: the browser asks no second time. */
export const giveUpThePage = (): void => {
  isPageGivenUp = true
}

/** Has the browser ask whether the page may go. */
export function askToStay(event: Event): void {
  if (!isPageGivenUp) event.preventDefault()
}

/** Filters and dialogs change the address too, and a redirect is nobody's choice. */
export function leavesTheScreen(from: string, to: string, isRedirect = false): boolean {
  const [here, there] = [new URL(from), new URL(to)]
  return here.pathname === there.pathname
    ? here.searchParams.get('tab') !== there.searchParams.get('tab')
    : !isRedirect
}
