let element: HTMLElement | undefined

/**
 * The landing's header and hero. They are written in `index.html`, which shows them long before
 * any script has come; the application takes that very element over, so nothing is drawn twice.
 */
export function firstView(): HTMLElement {
  const { content } = document.querySelector<HTMLTemplateElement>('#first-view-template')!
  return (element ??=
    document.getElementById('first-view') ??
    document.importNode(content.firstElementChild as HTMLElement, true))
}

export function showFirstView(): void {
  if (!firstView().isConnected) document.body.prepend(firstView())
}

export function hideFirstView(): void {
  element ??= document.getElementById('first-view') ?? undefined
  element?.remove()
}
