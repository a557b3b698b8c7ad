const unsavedWork = (within: ParentNode | null) =>
  within?.querySelector<HTMLElement>('[data-unsaved]')

/** Whether this part of the page contains unsaved work, such as a changed `Form`. */
export const hasUnsavedWork = (within: ParentNode | null = document): boolean =>
  Boolean(unsavedWork(within))

/** Asks with the browser's own question, because a navigation can't wait for a dialog's answer. */
export const agreesToDropWork = (
  question = 'Tienes cambios sin guardar. ¿Salir y descartarlos?',
): boolean => window.confirm(question)

/** Whether this part of the page may close; asks first if that would lose unsaved work. */
export function mayLeave(within: ParentNode | null = document): boolean {
  const work = unsavedWork(within)
  return !work || agreesToDropWork(work.dataset.question)
}

let isPageGivenUp = false

/** To be called once the user has agreed to lose the page's work: the browser doesn't ask again. */
export const giveUpThePage = (): void => {
  isPageGivenUp = true
}

/** Makes the browser ask before the page closes. */
export function askToStay(event: Event): void {
  if (!isPageGivenUp) event.preventDefault()
}

/**
 * Whether a new address leaves the screen, by the user's choice: filters and dialogs don't, nor
 * does a redirect.
 */
export function leavesTheScreen(from: string, to: string, isRedirect = false): boolean {
  const [here, there] = [new URL(from), new URL(to)]
  return here.pathname === there.pathname
    ? here.searchParams.get('tab') !== there.searchParams.get('tab')
    : !isRedirect
}
