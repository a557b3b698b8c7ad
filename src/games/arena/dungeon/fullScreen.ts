interface PrefixedElement extends HTMLElement {
  webkitRequestFullscreen?: () => void
}

/** The whole display, held sideways. A browser that refuses either changes nothing. */
export async function playFullScreen(): Promise<void> {
  const page: PrefixedElement = document.documentElement
  try {
    await (page.requestFullscreen?.() ?? page.webkitRequestFullscreen?.())
    await screen.orientation.lock('landscape')
  } catch {
    // The notice asks to turn the phone by hand.
  }
}

export function leaveFullScreen(): void {
  if (!document.fullscreenElement) return
  // Safari has none.
  const { orientation }: { orientation?: Partial<ScreenOrientation> } = screen
  orientation?.unlock?.()
  document.exitFullscreen().catch(() => undefined)
}
