import { toast } from '@/ui/overlays/toast'

/**
 * Opens an address in a new window. Browsers block a window that isn't opened right after a press:
 * then a toast says `offer`, with a button to press.
 */
export function openWindow(url: string, offer: string): void {
  const open = () => window.open(url, '_blank', 'noopener,noreferrer')
  // Older browsers don't tell whether the press still counts: they get the button too.
  if ((navigator.userActivation as UserActivation | undefined)?.isActive) open()
  else toast(offer, { duration: 15_000, action: { label: 'Abrir', onClick: open } })
}
