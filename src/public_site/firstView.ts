let element: HTMLElement | undefined

/**
 * The landing's header and hero. `index.html` contains them, so they show before any script has
 * loaded. The application reuses that element, so nothing is drawn twice.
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
