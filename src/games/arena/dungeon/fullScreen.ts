interface PrefixedElement extends HTMLElement {
  webkitRequestFullscreen?: () => void
}

/** Fills the whole display and turns it sideways. Browsers may refuse both. */
export async function playFullScreen(): Promise<void> {
  const page: PrefixedElement = document.documentElement
  try {
    await (page.requestFullscreen?.() ?? page.webkitRequestFullscreen?.())
    await screen.orientation.lock('landscape')
  } catch {
    // A notice then asks to turn the phone by hand.
  }
}

export function leaveFullScreen(): void {
  if (!document.fullscreenElement) return
  // Safari has no `orientation`.
  const { orientation }: { orientation?: Partial<ScreenOrientation> } = screen
  orientation?.unlock?.()
  document.exitFullscreen().catch(() => undefined)
}
