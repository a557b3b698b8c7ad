/** Whether a `Form` in this part of the page holds changes that were not sent. */
export const hasUnsavedWork = (within: ParentNode | null = document): boolean =>
  Boolean(within?.querySelector('[data-unsaved]'))

/** The question is the browser's own: a navigation can't wait for the answer of a dialog. */
export const agreesToDropWork = (): boolean =>
  window.confirm('Tienes cambios sin guardar. ¿Salir y descartarlos?')

/** Whether this part of the page may go; asks first when typed work would go with it. */
export const mayLeave = (within: ParentNode | null = document): boolean =>
  !hasUnsavedWork(within) || agreesToDropWork()

/** Filters and dialogs change the address too, and a redirect is nobody's choice. */
export function leavesTheScreen(from: string, to: string, isRedirect = false): boolean {
  const [here, there] = [new URL(from), new URL(to)]
  return here.pathname === there.pathname
    ? here.searchParams.get('tab') !== there.searchParams.get('tab')
    : !isRedirect
}
